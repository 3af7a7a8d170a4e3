import type { InputFaultCode, KeyringTransaction, MemoKind } from '@nembra/keyring-records';
import type { CaipAssetType, CaipChainId, Json, KeyringAccountType } from '@nembra/primitives';

/** The URLs of the Moxel's services, which are settings of the app's build. */
export type Services = {
  nodeUrl: string;
  pricesUrl: string;
  tokensUrl: string;
  /** The currency of the user's prices, such as "usd". */
  currency: string;
  /** Increases each time the wallet is locked. */
  lockCount: number;
};

export type Asset = { id: CaipAssetType; symbol: string; name: string; decimals: number };

/** An account of the chain, with the place of its key. */
export type ChainAccount = {
  id: string;
  address: string;
  entropySource: string;
  groupIndex: number;
  /** The wallet's lock count when the request began. */
  lockCount?: number;
};

export type PaymentOrder = {
  account: ChainAccount;
  asset: Asset;
  /** In the smallest unit; "max" for everything that can be sent. */
  amount: bigint | 'max';
  to: string;
  memo?: string;
  memoKind?: MemoKind;
  /** This account's unsettled transactions. Whatever they `use` is not available. */
  pending: readonly SentTransaction[];
};

/** An amount that moves, in the smallest unit of the asset. */
export type Movement = { asset: Asset; amount: bigint; address?: string };

/** An unsigned transaction, with everything that the user has to know about it. */
export type Plan = {
  /** Exactly what is signed, in the chain's text format. */
  unsigned: string;
  /** What leaves the account, including what others are allowed to take. */
  sends: Movement[];
  receives?: Movement[];
  /** In the chain's coin. */
  fee: bigint;
  /** The maximum fee, on chains that settle the exact fee only on acceptance. */
  mostFee?: bigint;
  /** Costs beyond the fee, in the chain's coin, such as "Opens the recipient's account". */
  costs?: { label: string; amount: bigint }[];
  memo?: string;
  /** Further lines for the dialog. */
  details?: { label: string; value: string }[];
  /**
   * The parts that could not be read, described for the user. A trade with such a part is refused; a site's transaction
   * is shown with them.
   */
  unread?: string[];
  /** What others can take later because of this transaction. */
  allows?: Movement[];
  /**
   * Everything that an unknown program could take at once, whatever the simulation showed. It is more than `sends` only
   * if the program is hostile.
   */
  exposes?: Movement[];
  /** An unknown program gets the account's signature, and could use it for things that no balance shows. */
  lendsSignature?: boolean;
  /**
   * The transaction changes a deposit that an unknown program holds for the account. The program could pay it out to
   * anyone.
   */
  changesDeposit?: boolean;
  /** What the account gets back later, such as coins that it unstakes. `details` tell the user about it. */
  releases?: Movement[];
  /** The type shown in the history, if it does not follow from the movements. */
  type?: KeyringTransaction['type'];
  /** Outputs, sequence numbers and similar things that no other transaction may use. */
  uses?: string[];
  /** Until when the chain can accept the transaction, in the chain's own unit. */
  validUntil?: number;
  /** The transaction cannot be renewed, because others have signed it too or it has a stored nonce. */
  isFinished?: boolean;
};

export type SignedTransaction = {
  id: string;
  /** The broadcast text. Sending the same text again does not pay twice. */
  text: string;
  uses?: string[];
  /** Until when the chain can accept the transaction, in the chain's own unit: a slot, a time or a sequence number. */
  validUntil?: number;
};
/** A transaction that is stored from before its first broadcast until its outcome is known. */
export type SentTransaction = SignedTransaction & { accountId: string; sentAt: number; record: KeyringTransaction };

/** "unknown": the chain has not seen the transaction, but can still accept it. "expired": it no longer can. */
export type Outcome = 'unknown' | 'pending' | 'confirmed' | 'failed' | 'expired';

/** A site's request to an account. */
export type SiteCall = { account: ChainAccount; origin: string; params: Json };
export type SiteRequest =
  /** A text to sign. `sign` gets the private key, which is wiped afterwards. */
  | { kind: 'message'; text: string; sign(privateKey: Uint8Array): Json | Promise<Json> }
  /** A transaction to sign, and to send if `isSent`. */
  | {
      kind: 'transaction';
      plan: Plan;
      isSent: boolean;
      answer(signed: SignedTransaction): Json;
      /** Set if the effect depends on more than the bytes, and may have changed while the dialog was open. */
      readAgain?(): Promise<Plan>;
    }
  /** An answer that needs neither a key nor a dialog. */
  | { kind: 'answer'; result: Json };

/**
 * Everything that a chain provides to the shared code. Each function throws a `Refusal` for errors that the user can
 * understand.
 */
export type Chain = {
  scope: CaipChainId;
  /** The chain's name for the user. */
  name: string;
  coin: Asset;
  accountType: KeyringAccountType;
  /** The methods that sites may call for an account. */
  siteMethods: Record<string, (call: SiteCall) => Promise<SiteRequest>>;
  /** The methods that any site may call without an account, through "onProtocolRequest". */
  protocolMethods?: Record<string, (params: Json) => Promise<Json>>;
  /** Additional methods of "onClientRequest", which only the wallet can call. */
  clientMethods?: Record<string, (params: Json, core: CoreTools) => Promise<Json>>;

  curve: 'secp256k1' | 'ed25519';
  /** "m" and the derivation steps to the account of a group. */
  getPath(groupIndex: number): string[];
  /** The key is compressed, or the 32 bytes of Ed25519. */
  toAddress(publicKey: Uint8Array): string;
  /** Checks the whole address, including its checksum. */
  isAddress(text: string): boolean;
  /** Explains to the user why a text that looks like an address is none on this chain. */
  explainAddress?(text: string): string | undefined;

  /** Whether the address has ever been used. */
  isUsed(address: string): Promise<boolean>;
  /** Whether an account keeps assets that were opened for it, even with a zero balance. */
  keepsEmpty?: boolean;
  /** Whether an asset refills by itself, so that its changes are not reported. */
  isPassing?(id: string): boolean;
  /**
   * All balances of the address, always including the coin. Undefined for a token that gives no answer. `known`: the
   * assets that were found earlier. A chain that does not list an address's tokens asks for these too.
   */
  fetchBalances(address: string, known?: readonly CaipAssetType[]): Promise<Map<CaipAssetType, bigint | undefined>>;
  /** The tokens' data; unknown ones are left out. */
  fetchAssets(ids: readonly CaipAssetType[]): Promise<Asset[]>;
  /** `changed`: the assets whose balance has just changed. A chain that cannot read all at once begins with them. */
  fetchTransactions(
    account: ChainAccount,
    page: { limit: number; next?: string | null; changed?: readonly string[] },
  ): Promise<{ data: KeyringTransaction[]; next: string | null }>;

  /** Throws if the recipient cannot receive the asset. */
  checkRecipient?(order: Pick<PaymentOrder, 'account' | 'asset' | 'to'>): Promise<void>;
  fetchSpendable(order: Pick<PaymentOrder, 'account' | 'asset' | 'pending'>): Promise<bigint>;
  planPayment(order: PaymentOrder): Promise<Plan>;
  /** How much of the coin a trade may take beyond its amount, for deposits and tips. */
  tradeMargin?: bigint;
  /** How much a trade's fee may exceed the shown one, because an earlier step may have used up free resources. */
  feeMargin?: bigint;
  /** Reads a transaction that was built by a service or a site. */
  readTransaction(text: string, account: ChainAccount): Promise<Plan>;
  /** Renews the plan just before it is signed. Only its validity may change. */
  renew?(plan: Plan): Promise<Plan>;
  /** Signs `plan.unsigned` and nothing else. */
  sign(plan: Plan, privateKey: Uint8Array): Promise<SignedTransaction>;
  /** Throws a `Refusal` if the node refused the transaction for good, and any other error if the result is unknown. */
  broadcast(signed: SignedTransaction): Promise<void>;
  fetchOutcome(sent: SignedTransaction): Promise<Outcome>;
  /** Signs one of the wallet's own texts, in the chain's signature format. */
  signText(text: string, privateKey: Uint8Array): string | Promise<string>;
};

/** The shared functions for a chain's own client methods. */
export type CoreTools = {
  getAccount(id: string): Promise<ChainAccount>;
  getPending(accountId: string): Promise<readonly SentTransaction[]>;
  /**
   * Shows the plan and, if the user agrees, signs, stores and sends it. Undefined if the user declines. `reference` is
   * the wallet's name for the transaction; `findReferred` finds it from before the transaction is sent.
   */
  confirmAndSend(
    account: ChainAccount,
    plan: Plan,
    title: string,
    reference?: string,
  ): Promise<SentTransaction | undefined>;
  findReferred(reference: string): Promise<Pick<SignedTransaction, 'id' | 'validUntil'> | undefined>;
  /** Signs without a dialog: use it only for harmless texts. */
  signText(account: ChainAccount, text: string): Promise<string>;
};

/** Explains to the user why something cannot be done. */
export class Refusal extends Error {
  override readonly name = 'Refusal';

  constructor(
    readonly code: InputFaultCode,
    message: string,
  ) {
    super(message);
  }
}
