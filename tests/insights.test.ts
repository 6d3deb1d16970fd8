import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openWindow } = shareWindow()

test('the result of a query becomes a chart in one click, is saved with one key and opens again', async () => {
  const page = await openWindow()
  await page.getByRole('button', { name: 'Open ZozorUD' }).first().click()
  await page.getByRole('button', { name: 'New SQL', exact: true }).click()
  await page
    .getByRole('region', { name: 'SQL Editor' })
    .getByRole('textbox')
    .fill('SELECT Status, SUM(Subtotal) AS revenue FROM Orders GROUP BY Status')
  await page.keyboard.press('Control+Enter')
  await page.getByRole('button', { name: 'Visualize' }).click()

  const studio = page.getByRole('region', { name: 'Vuzuveru' })
  const chart = studio.getByRole('img')
  await studio.getByText('SUM(revenue) by Status').waitFor()
  expect(await chart.getAttribute('aria-label')).toMatch(/^Column chart of SUM\(revenue\): 4 categories/)
  await studio.getByRole('radio', { name: 'Donut' }).click()
  await studio.getByRole('textbox', { name: 'Insight name' }).fill('Revenue by status')
  await page.keyboard.press('Control+s')
  await page.getByText('Saved insight "Revenue by status"').waitFor()
  expect(await studio.getByRole('button', { name: 'Save', exact: true }).count()).toBe(1)

  await page.getByRole('tab', { name: 'Revenue by status' }).press('Delete')
  await studio.waitFor({ state: 'hidden' })
  await page.reload()
  await page.getByRole('button', { name: 'Open ZozorUD' }).click()
  await page.getByRole('button', { name: 'Revenue by status' }).first().dblclick()
  await studio.getByText('SUM(revenue) by Status').waitFor()
  expect(await studio.getByRole('radio', { name: 'Donut' }).isChecked()).toBe(true)
  expect(await chart.getAttribute('aria-label')).toMatch(/^Donut chart of SUM\(revenue\): 4 categories/)
})
