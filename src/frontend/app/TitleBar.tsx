import { Contrast } from 'lucide-react'
import { BrandMark } from '@/frontend/appearance/BrandMark'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { AppMenuBar } from '@/frontend/shell/menu/AppMenuBar'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tag } from '@/frontend/ui/Tag'
import { APP_BRANDING } from '@/shared/app/branding'

export const TitleBar = () => {
  const isDark = useThemeStore((state) => state.resolvedMode === 'dark')
  const toggleDarkLight = useThemeStore((state) => state.toggleDarkLight)
  return (
    <header className="@container flex items-center gap-4 px-3">
      <div className="flex items-center gap-2 pl-2">
        <BrandMark />
        <span className="flex items-center gap-2 @max-md:hidden">
          <span className="font-[650] text-lg tracking-[-0.01em]">{APP_BRANDING.productName}</span>
          <Tag>Beta</Tag>
        </span>
      </div>
      <AppMenuBar />
      <div className="ml-auto flex items-center gap-1">
        <IconButton
          icon={Contrast}
          label={isDark ? 'Switch to light mode' : 'Switch to dark mode'}
          onClick={toggleDarkLight}
        />
      </div>
    </header>
  )
}
