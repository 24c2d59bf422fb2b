const componentsOf = (version: unknown) =>
  typeof version === 'string' ? (version.match(/\d+/g) ?? []).map(Number) : []

/** 1 when the target is newer, -1 when it is older. Only the components that both have are compared. */
export function versionComparison(currentVersion: unknown, targetVersion: unknown): 1 | 0 | -1 {
  const current = componentsOf(currentVersion)
  for (const [index, target] of componentsOf(targetVersion).slice(0, current.length).entries()) {
    if (target !== current[index]) return target > current[index] ? 1 : -1
  }
  return 0
}
