import type { InputFaultCode, KeyringTransaction, MemoKind } from '@nembra/keyring-records';
import type { CaipAssetType, CaipChainId, Json, KeyringAccountType } from '@nembra/primitives';

/** Where the Moxel's services are. They are settings of the app's build. */
export type Services = {
  nodeUrl: string;
  pricesUrl: string;
  tokensUrl: string;
  /** In which the user reads prices: "usd". */
  currency: string;
  /** Grows whenever the wallet is locked. */
  lockCount: number;
};

export type Asset = { id: CaipAssetType; symbol: string; name: string; decimals: number };

/** An account of the chain, and where its key is found. */
export type ChainAccount = {
  id: string;
  address: string;
  entropySource: string;
  groupIndex: number;
  /** When the request began that signs with it. */
  lockCount?: number;
};

export type PaymentOrder = {
  account: ChainAccount;
  asset: Asset;
  /** In the smallest unit; "max" for all that can be sent. */
  amount: bigint | 'max';
  to: string;
  memo?: string;
  memoKind?: MemoKind;
  /** Of this account, sent and not settled yet. What they `use` is taken. */
  pending: readonly SentTransaction[];
};

/** Something that moves, in the smallest unit of the asset. */
export type Movement = { asset: Asset; amount: bigint; address?: string };

/** A transaction before it is signed, with all that a person has to know of it. */
export type Plan = {
  /** Exactly what is signed, as a text of the chain's own. */
  unsigned: string;
  /** Also what somebody else is allowed to take. */
  sends: Movement[];
  receives?: Movement[];
  /** In the chain's coin. */
  fee: bigint;
  /** What the fee can be at most, where the chain only settles it when it takes the transaction. */
  mostFee?: bigint;
  /** What the transaction costs beyond its fee, in the chain's coin: "Opens the recipient's account". */
  costs?: { label: string; amount: bigint }[];
  memo?: string;
  /** Other lines that the dialog shows. */
  details?: { label: string; value: string }[];
  /** What in it could not be read, in words for people. A trade with such a part is refused, a site's is shown with it. */
  unread?: string[];
  /** What somebody else may take later because of it. */
  allows?: Movement[];
  /**
   * All that a program which the wallet doesn't know could take at once, whatever it did when it was tried: more than
   * `sends` only if it is hostile.
   */
  exposes?: Movement[];
  /** Such a program gets the account's signature, and could use it for what no balance shows. */
  lendsSignature?: boolean;
  /** It changes what such a program keeps for the account. A deposit there can be paid out to anybody. */
  changesDeposit?: boolean;
  /** What the history calls it, where that does not follow from what moves. */
  type?: KeyringTransaction['type'];
  /** Outputs, sequence numbers and the like of which no other transaction may make use. */
  uses?: string[];
  /** Until when the chain may take it, as the chain counts. */
  validUntil?: number;
};

export type SignedTransaction = {
  id: string;
  /** What is broadcast, as a text. The same text can be sent again without paying twice. */
  text: string;
  uses?: string[];
  /** Until when the chain may take it, as the chain counts: a slot, a time, a sequence number. */
  validUntil?: number;
};
/** Kept from before its first broadcast until its outcome is known. */
export type SentTransaction = SignedTransaction & { accountId: string; sentAt: number; record: KeyringTransaction };

/** "unknown": the chain has not seen it, and could still take it. "expired": it never will. */
export type Outcome = 'unknown' | 'pending' | 'confirmed' | 'failed' | 'expired';

/** What a site asks an account to do. */
export type SiteCall = { account: ChainAccount; origin: string; params: Json };
export type SiteRequest =
  /** A text to sign. `sign` gets the private key, which is wiped afterwards. */
  | { kind: 'message'; text: string; sign(privateKey: Uint8Array): Json | Promise<Json> }
  /** A transaction to sign, and to send where `isSent`. */
  | {
      kind: 'transaction';
      plan: Plan;
      isSent: boolean;
      answer(signed: SignedTransaction): Json;
      /** Where what it does depends on more than its bytes, and may have changed while the user read. */
      readAgain?(): Promise<Plan>;
    }
  /** Needs no key and no question. */
  | { kind: 'answer'; result: Json };

/** All that the core needs of a chain. Each function throws a `Refusal` for what a person can understand. */
export type Chain = {
  scope: CaipChainId;
  /** As people know it. */
  name: string;
  coin: Asset;
  accountType: KeyringAccountType;
  /** What sites may ask of an account: the keys of `siteMethods`. */
  siteMethods: Record<string, (call: SiteCall) => Promise<SiteRequest>>;
  /** What anybody may ask of the chain, by "onProtocolRequest". */
  protocolMethods?: Record<string, (params: Json) => Promise<Json>>;
  /** Further methods of "onClientRequest", which only the wallet calls. */
  clientMethods?: Record<string, (params: Json, core: CoreTools) => Promise<Json>>;

  curve: 'secp256k1' | 'ed25519';
  /** "m" and the steps to the account of a group. */
  getPath(groupIndex: number): string[];
  /** The key is compressed, or the 32 bytes of Ed25519. */
  toAddress(publicKey: Uint8Array): string;
  /** Checks the whole address, its checksum included. */
  isAddress(text: string): boolean;
  /** Why a text that is no address here looks like one, in words for people. */
  explainAddress?(text: string): string | undefined;

  /** Whether anything ever happened there. */
  isUsed(address: string): Promise<boolean>;
  /** An account holds what it has been opened for, also with nothing of it. */
  keepsEmpty?: boolean;
  /** Whether an asset comes back by itself, so that its change is no news. */
  isPassing?(id: string): boolean;
  /** All that the address holds, the coin always among it. */
  fetchBalances(address: string): Promise<Map<CaipAssetType, bigint>>;
  /** Of tokens; one that is not known is left out. */
  fetchAssets(ids: readonly CaipAssetType[]): Promise<Asset[]>;
  fetchTransactions(
    account: ChainAccount,
    page: { limit: number; next?: string | null },
  ): Promise<{ data: KeyringTransaction[]; next: string | null }>;

  /** Fails for a recipient that cannot receive the asset. */
  checkRecipient?(order: Pick<PaymentOrder, 'account' | 'asset' | 'to'>): Promise<void>;
  fetchSpendable(order: Pick<PaymentOrder, 'account' | 'asset' | 'pending'>): Promise<bigint>;
  planPayment(order: PaymentOrder): Promise<Plan>;
  /** What a trade may take of the coin beside its amount: deposits and tips, too small to be a theft. */
  tradeMargin?: bigint;
  /** By how much a trade's fee may rise beyond what was shown because an earlier step has used up what was free. */
  feeMargin?: bigint;
  /** Reads a transaction that a service or a site has built. */
  readTransaction(text: string, account: ChainAccount): Promise<Plan>;
  /** Makes the plan fresh just before it is signed. It may change for how long it is valid, and nothing else. */
  renew?(plan: Plan): Promise<Plan>;
  /** Signs `plan.unsigned` and nothing else. */
  sign(plan: Plan, privateKey: Uint8Array): Promise<SignedTransaction>;
  /** Fails with a `Refusal` when the node has refused it for good, with any other error when nobody knows. */
  broadcast(signed: SignedTransaction): Promise<void>;
  fetchOutcome(sent: SignedTransaction): Promise<Outcome>;
  /** The signature of a text of the wallet's own, in the form in which the chain writes signatures. */
  signText(text: string, privateKey: Uint8Array): string | Promise<string>;
};

/** What the core lends to a chain's own client methods. */
export type CoreTools = {
  getAccount(id: string): Promise<ChainAccount>;
  getPending(accountId: string): Promise<readonly SentTransaction[]>;
  /**
   * Shows the plan, and when the user agrees signs, keeps and sends it. Nothing when they do not. `reference`: what the wallet
   * calls the transaction, which `findReferred` knows from before the transaction leaves.
   */
  confirmAndSend(
    account: ChainAccount,
    plan: Plan,
    title: string,
    reference?: string,
  ): Promise<SentTransaction | undefined>;
  findReferred(reference: string): Promise<Pick<SignedTransaction, 'id' | 'validUntil'> | undefined>;
  /** Signs without a question: only a text that can do no harm. */
  signText(account: ChainAccount, text: string): Promise<string>;
};

/** Why something cannot be done, in words for people. */
export class Refusal extends Error {
  override readonly name = 'Refusal';

  constructor(
    readonly code: InputFaultCode,
    message: string,
  ) {
    super(message);
  }
}
