type Setters<State, Fields extends Record<string, keyof State>> = {
  [Change in keyof Fields]: (value: State[Fields[Change]]) => void
}

/** Most changes set one field: this makes them from a table of change names and fields. */
export const setters =
  <State extends object>() =>
  <const Fields extends Record<string, keyof State>>(fields: Fields) =>
    Object.fromEntries(
      Object.entries(fields).map(([change, field]) => [
        change,
        function (this: State, value: State[keyof State]) {
          this[field] = value
        }
      ])
    ) as unknown as Setters<State, Fields>
