/** A dapp's channel never has an id of this form. */
export function isMoxelId(origin: string): boolean {
  return /^(npm|local):/.test(origin);
}
