/** No channel of a dapp bears such a name. */
export function isMoxelId(origin: string): boolean {
  return /^(npm|local):/.test(origin);
}
