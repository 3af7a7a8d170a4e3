/*
 * Turns the issuer's delegation settings into the data that a token approval needs, and builds the
 * text that proves ownership of an address. Validation comes first: it skips unsupported networks
 * and throws on a broken supported one, so the two list builders can read contracts and tokens
 * without further checks. buildSupportedTokens completes assets that the user already has, while
 * buildFundingOptions makes new ones from the settings; both find the chain through
 * chainOfSettings. The message builder is independent of the settings.
 */
import { correctedNow } from '@nembra/controller-host';
import { type CaipChainId, toChecksumAddress } from '@nembra/primitives';
import * as v from 'valibot';
import { CardError, CardErrorType } from '../errors';
import { networkToCaipChainId, SUPPORTED_ASSET_NETWORKS } from '../networks';
import {
  type CardDelegationSettings,
  type DelegationMessageRequest,
  type FundingAsset,
  FundingAssetStatus,
} from '../records';

const MESSAGE_LIFE_MS = 120_000;
/**
 * The holder of this text's signature can have the address pay for their own card: sign it only for the user's card.
 */
export const OWNERSHIP_STATEMENT = 'Prove address ownership';
/**
 * The range runs from "!" to "~", which is printable ASCII without the space. A nonce such as "abc
 * URI:" or one with a line break fails, so it cannot add words or lines to the signed text.
 */
const NONCE = /^[!-~]{1,200}$/;

type NetworkSettings = CardDelegationSettings['networks'][number];

/**
 * Lower-casing makes "Solana" and "solana" equal, which works as long as the list itself holds
 * lower-case names.
 */
export const isSupportedNetwork = ({ network }: Pick<NetworkSettings, 'network'>): boolean =>
  SUPPORTED_ASSET_NETWORKS.includes(network.toLowerCase());

/**
 * The name decides first and the number is a fallback: a name without a known chain and a chainId
 * of 10 give "eip155:10".
 */
export const chainOfSettings = ({ network, chainId }: NetworkSettings): CaipChainId =>
  networkToCaipChainId(network) ?? `eip155:${chainId}`;

/**
 * Loose objects keep fields that are not listed here. The chainId may arrive as 59144 or "59144"
 * and leaves as text, so chainOfSettings builds the same id from both.
 */
const NetworkSchema = v.looseObject({
  network: v.string(),
  chainId: v.pipe(v.nullish(v.union([v.string(), v.number()]), ''), v.transform(String)),
  delegationContract: v.string(),
  environment: v.nullish(v.string(), undefined),
  tokens: v.record(v.string(), v.looseObject({ address: v.string(), symbol: v.string(), decimals: v.number() })),
});

/** Returns the usable settings. Throws, naming the place, if an essential value is invalid. */
export function validateDelegationSettings(settings: unknown): CardDelegationSettings {
  // Null or undefined settings become an empty object, so they end in the validation error below
  // and not in a TypeError.
  const { networks } = (settings ?? {}) as { networks?: unknown };
  if (!Array.isArray(networks)) throw invalid('Invalid delegation settings: networks array is missing or invalid');
  return {
    networks: networks.flatMap((entry) => {
      const name = typeof entry?.network === 'string' ? entry.network : '';
      if (!isSupportedNetwork({ network: name })) return [];
      const start = `Invalid delegation settings for ${name}:`;
      // Solana has only one chain, so its name is enough.
      const hasChain = entry.chainId || name.toLowerCase() === 'solana';
      // These presence checks run before the schema so that the error can name the missing part;
      // the schema failure below has just a general message. They also refuse empty strings, which
      // v.string() accepts.
      if (!hasChain || !entry.delegationContract) throw invalid(`${start} missing chainId or delegationContract`);
      if (!entry.tokens) throw invalid(`${start} tokens object is missing`);
      for (const [key, token] of Object.entries<Partial<Record<string, unknown>> | null>(entry.tokens)) {
        // Decimals are tested by type, since 0 is a valid number of decimals and would fail a test
        // for truthiness.
        if (!token?.address || !token.symbol || typeof token.decimals !== 'number') {
          throw invalid(`${start} ${key} token is missing or invalid`);
        }
      }
      const result = v.safeParse(NetworkSchema, entry);
      if (!result.success) throw invalid(`${start} a value has the wrong type`);
      // The parsed output is returned, not the raw entry, because the chainId is text only in the
      // output.
      return [result.output as NetworkSettings];
    }),
  };
}

const invalid = (message: string) => new CardError(CardErrorType.VALIDATION_ERROR, message);

/** The assets with everything that an approval needs, in display order. */
export function buildSupportedTokens(
  assets: readonly FundingAsset[],
  settings: CardDelegationSettings | null,
): FundingAsset[] {
  // Without settings the assets come back in the order given, in a new array that the caller may
  // change.
  if (!settings) return [...assets];
  const networks = settings.networks.filter(isSupportedNetwork);
  return assets
    .map((asset) => {
      const entry = networks.find((one) => chainOfSettings(one) === asset.chainId);
      // An asset on a chain without settings stays in the list unchanged.
      if (!entry) return asset;
      const token = Object.values(entry.tokens).find(
        ({ symbol }) => symbol.toLowerCase() === asset.symbol.toLowerCase(),
      );
      const isProduction = entry.environment === 'production';
      // Values that the asset already has win over the settings. The address uses || because an
      // unknown one is held as an empty string, while decimals use ?? so that a real 0 is kept. If
      // no token has the asset's symbol, the delegation contract is still filled in.
      return {
        ...asset,
        address: asset.address || (token?.address ?? ''),
        decimals: asset.decimals ?? token?.decimals,
        delegationContract: asset.delegationContract ?? entry.delegationContract,
        ...(!isProduction && token && { stagingTokenAddress: token.address }),
      };
    })
    .sort((left, right) => rank(left) - rank(right) || STATUS_ORDER[left.status] - STATUS_ORDER[right.status]);
}

/**
 * A priority of 0 or less means "no place" and goes last: 0, 2, 1 sort as 1, 2, 0. Equal ranks are
 * then ordered by status.
 */
const rank = ({ priority }: FundingAsset) => (priority > 0 ? priority : Number.MAX_SAFE_INTEGER);
const STATUS_ORDER = {
  [FundingAssetStatus.Active]: 0,
  [FundingAssetStatus.Limited]: 1,
  [FundingAssetStatus.Inactive]: 2,
};

/** Further tokens that the issuer accepts once they are approved. */
export function buildFundingOptions(settings: CardDelegationSettings | null): FundingAsset[] {
  const options = new Map<string, FundingAsset>();
  for (const entry of settings?.networks.filter(isSupportedNetwork) ?? []) {
    const chainId = chainOfSettings(entry);
    for (const { address, symbol, decimals } of Object.values(entry.tokens)) {
      // The same address on two chains gives two options, but a repetition on one chain is listed
      // once, with the contract of the entry that came first.
      const key = `${address.toLowerCase()}-${chainId}`;
      if (!address || options.has(key)) continue;
      // Nothing is approved yet, so the amounts are zero, the status is inactive and no wallet is
      // named.
      options.set(key, {
        symbol,
        name: symbol,
        address,
        walletAddress: '',
        decimals,
        chainId,
        spendableBalance: '0',
        spendingCap: '0',
        priority: 0,
        status: FundingAssetStatus.Inactive,
        delegationContract: entry.delegationContract,
        ...(entry.environment !== 'production' && { stagingTokenAddress: address }),
      });
    }
  }
  return [...options.values()];
}

/** The text that the owner of an address signs as a proof. The issuer compares it character by character. */
export function buildDelegationMessage(
  { network, address, nonce, caipChainId }: DelegationMessageRequest,
  host: string,
) {
  // The user does not read the text before it is signed, so the issuer may fill in only one word of it.
  if (!NONCE.test(nonce)) throw new CardError(CardErrorType.VALIDATION_ERROR, 'A nonce is a single word');
  const isSolana = network === 'solana';
  // The clock is read once for both times, so the expiry is exactly 120 seconds after the issue
  // time.
  const now = correctedNow();
  // The lines follow the Sign-In with Ethereum layout, so their order and the blank lines matter.
  // From "eip155:10" the part after the colon, 10, is written. Solana text keeps the address as
  // given, because base58 is case-sensitive, and has no expiry line.
  return [
    `${host} wants you to sign in with your ${isSolana ? 'Solana' : 'Ethereum'} account:`,
    isSolana ? address : toChecksumAddress(address),
    '',
    OWNERSHIP_STATEMENT,
    '',
    `URI: https://${host}`,
    'Version: 1',
    `Chain ID: ${isSolana ? '1' : (caipChainId?.split(':')[1] ?? '59144')}`,
    `Nonce: ${nonce}`,
    `Issued At: ${new Date(now).toISOString()}`,
    ...(isSolana ? [] : [`Expiration Time: ${new Date(now + MESSAGE_LIFE_MS).toISOString()}`]),
  ].join('\n');
}
