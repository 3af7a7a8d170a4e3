/*
 * Binds the shared Moxel provider to Solana, Bitcoin, Tron and Stellar. Each subclass hands its
 * Moxel id, messenger, config and trace to the base constructor, and the base class does the
 * creating, searching and resyncing. A subclass adds only a name, the scopes that count in a
 * search and the test for which accounts belong to it. The timing defaults are shared, except that
 * Stellar gets longer to create accounts.
 */
import type { TraceFunction } from '@nembra/controller-host';
import {
  BtcAccountType,
  BtcScope,
  type InternalAccount,
  SolAccountType,
  SolScope,
  TrxAccountType,
  TrxScope,
  XlmAccountType,
  XlmScope,
} from '@nembra/primitives';
import type { AccountProviderConfig, MultichainAccountServiceMessenger } from '../types';
import { isMoxelAccountOfType, MoxelAccountProvider } from './MoxelAccountProvider';

export const SOL_ACCOUNT_PROVIDER_NAME = 'Solana';
export const BTC_ACCOUNT_PROVIDER_NAME = 'Bitcoin';
export const TRX_ACCOUNT_PROVIDER_NAME = 'Tron';
export const XLM_ACCOUNT_PROVIDER_NAME = 'Stellar';

/**
 * One index of a search can take about 8 seconds before it fails: three attempts of 2000 ms with
 * two pauses of 1000 ms, not counting the wait for a free slot. Each provider makes its own limit
 * from maxConcurrency, so chains do not compete for slots. The creation timeout bounds the
 * readiness wait and the creation separately, so together they may take twice 3000 ms.
 */
const DEFAULT_CONFIG: AccountProviderConfig = {
  maxConcurrency: 3,
  createAccounts: { timeoutMs: 3000 },
  discovery: { enabled: true, timeoutMs: 2000, maxAttempts: 3, backOffMs: 1000 },
  resyncAccounts: { autoRemoveExtraMoxelAccounts: true },
};
export const SOL_ACCOUNT_PROVIDER_DEFAULT_CONFIG = DEFAULT_CONFIG;
export const BTC_ACCOUNT_PROVIDER_DEFAULT_CONFIG = DEFAULT_CONFIG;
export const TRX_ACCOUNT_PROVIDER_DEFAULT_CONFIG = DEFAULT_CONFIG;
/**
 * The spread is shallow: createAccounts is replaced as a whole, while discovery and resyncAccounts
 * remain the same objects that the other defaults use.
 */
export const XLM_ACCOUNT_PROVIDER_DEFAULT_CONFIG: AccountProviderConfig = {
  ...DEFAULT_CONFIG,
  createAccounts: { timeoutMs: 10_000 },
};

export class SolAccountProvider extends MoxelAccountProvider {
  static readonly NAME = SOL_ACCOUNT_PROVIDER_NAME;
  /**
   * Must equal the keyring's moxelId exactly, since the base class finds the keyring by this
   * string and also waits for readiness with it.
   */
  static readonly SOL_MOXEL_ID = 'npm:@nembra/solana-wallet-moxel';
  /**
   * Assigned only after the base constructor has returned, so that constructor must not read it.
   * An account whose scopes lack Mainnet does not make its index count as used.
   */
  protected readonly v1DiscoveryScopes = [SolScope.Mainnet];

  constructor(
    messenger: MultichainAccountServiceMessenger,
    config: AccountProviderConfig = SOL_ACCOUNT_PROVIDER_DEFAULT_CONFIG,
    trace?: TraceFunction,
  ) {
    // An omitted trace is passed on as undefined, which makes the base constructor use its own
    // fallback.
    super(SolAccountProvider.SOL_MOXEL_ID, messenger, config, trace);
  }

  getName(): string {
    return SolAccountProvider.NAME;
  }

  isAccountCompatible(account: InternalAccount): boolean {
    // The type alone is not enough: an account held by a normal keyring is refused.
    return isMoxelAccountOfType(account, SolAccountType.DataAccount);
  }
}

export class BtcAccountProvider extends MoxelAccountProvider {
  static readonly NAME = BTC_ACCOUNT_PROVIDER_NAME;
  static readonly BTC_MOXEL_ID = 'npm:@nembra/bitcoin-wallet-moxel';
  protected readonly v1DiscoveryScopes = [BtcScope.Mainnet];

  constructor(
    messenger: MultichainAccountServiceMessenger,
    config: AccountProviderConfig = BTC_ACCOUNT_PROVIDER_DEFAULT_CONFIG,
    trace?: TraceFunction,
  ) {
    super(BtcAccountProvider.BTC_MOXEL_ID, messenger, config, trace);
  }

  getName(): string {
    return BtcAccountProvider.NAME;
  }

  /** Only native SegWit accounts, of any keyring. */
  isAccountCompatible({ type }: InternalAccount): boolean {
    return type === BtcAccountType.P2wpkh;
  }
}

export class TrxAccountProvider extends MoxelAccountProvider {
  static readonly NAME = TRX_ACCOUNT_PROVIDER_NAME;
  static readonly TRX_MOXEL_ID = 'npm:@nembra/tron-wallet-moxel';
  protected readonly v1DiscoveryScopes = [TrxScope.Mainnet];

  constructor(
    messenger: MultichainAccountServiceMessenger,
    config: AccountProviderConfig = TRX_ACCOUNT_PROVIDER_DEFAULT_CONFIG,
    trace?: TraceFunction,
  ) {
    super(TrxAccountProvider.TRX_MOXEL_ID, messenger, config, trace);
  }

  getName(): string {
    return TrxAccountProvider.NAME;
  }

  isAccountCompatible(account: InternalAccount): boolean {
    return isMoxelAccountOfType(account, TrxAccountType.Eoa);
  }
}

export class XlmAccountProvider extends MoxelAccountProvider {
  static readonly NAME = XLM_ACCOUNT_PROVIDER_NAME;
  static readonly XLM_MOXEL_ID = 'npm:@nembra/stellar-wallet-moxel';
  protected readonly v1DiscoveryScopes = [XlmScope.Pubnet];

  constructor(
    messenger: MultichainAccountServiceMessenger,
    config: AccountProviderConfig = XLM_ACCOUNT_PROVIDER_DEFAULT_CONFIG,
    trace?: TraceFunction,
  ) {
    super(XlmAccountProvider.XLM_MOXEL_ID, messenger, config, trace);
  }

  getName(): string {
    return XlmAccountProvider.NAME;
  }

  isAccountCompatible(account: InternalAccount): boolean {
    return isMoxelAccountOfType(account, XlmAccountType.Account);
  }
}
