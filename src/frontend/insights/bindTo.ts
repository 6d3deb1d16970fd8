/** The `value` and `onChange` of the control for one member. */
export type Bind<Settings> = <Key extends keyof Settings>(
  key: Key,
) => { value: Settings[Key]; onChange: (value: Settings[Key]) => void }

/** Binds controls to the members of a form, a row or a visual's settings. */
export const bindTo =
  <Settings extends object>(settings: Settings, change: (patch: Partial<Settings>) => void): Bind<Settings> =>
  (key) => ({
    value: settings[key],
    onChange: (value) => {
      const patch: Partial<Settings> = {}
      patch[key] = value
      change(patch)
    },
  })
