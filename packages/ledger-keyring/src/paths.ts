export const LEDGER_LIVE_PATH = "m/44'/60'/0'/0/0";
export const LEDGER_BIP44_PATH = "m/44'/60'/0'/0";
export const LEDGER_LEGACY_PATH = "m/44'/60'/0'";

const LIVE = /^m\/44'\/60'\/(\d+)'\/0\/0$/;
const INDEX_AT_END = /^(m\/44'\/60'(?:\/\d+'?)*)\/(\d+)$/;

/** The path of an account below the base path that the user has selected. */
export function getAccountPath(basePath: string, index: number): string {
  return basePath === LEDGER_LIVE_PATH ? `m/44'/60'/${index}'/0/0` : `${basePath}/${index}`;
}

export function parseDerivationPath(path: string): { basePath: string; index: number } {
  const [, liveIndex] = LIVE.exec(path) ?? [];
  if (liveIndex) return { basePath: LEDGER_LIVE_PATH, index: Number(liveIndex) };
  const [, basePath, index] = INDEX_AT_END.exec(path) ?? [];
  if (basePath && index) return { basePath, index: Number(index) };
  throw new Error(
    `Invalid derivation path format: ${path}. Expected Ledger Live (m/44'/60'/{index}'/0/0) or index-at-end (m/44'/60'/.../{index}) format.`,
  );
}

/** The account's index, if its path has the expected form. */
export function readIndex({ bip44, hdPath }: { bip44: boolean; hdPath: string }): number | undefined {
  const digits = bip44 ? LIVE.exec(hdPath)?.[1] : INDEX_AT_END.exec(hdPath)?.[2];
  return digits === undefined ? undefined : Number(digits);
}
