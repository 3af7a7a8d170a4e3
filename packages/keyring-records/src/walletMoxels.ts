import type { CaipAssetType, CaipChainId, Json } from '@nembra/primitives';

/*
 * The requests between the wallet and the Moxels of its own non-EVM accounts. Amounts are decimal strings in whole
 * coins or tokens.
 */

/** The "onClientRequest" methods of such a Moxel. Only the wallet can call them. */
export const WalletMoxelMethod = {
  /** Checks an amount while it is typed. */
  OnAmountInput: 'onAmountInput',
  /** Checks whether a text is an address that the asset can be sent to. */
  OnAddressInput: 'onAddressInput',
  /** The maximum amount that can be sent, after the fee and the required reserve. */
  GetSpendable: 'getSpendable',
  /** Shows the payment, and makes it after the user has agreed. */
  ConfirmSend: 'confirmSend',
  /**
   * After a lost answer, returns the transaction that was sent under a reference. If there is none, none will be sent
   * under it later.
   */
  FindSent: 'findSent',
  /** The fee of a transaction that was built by a service. */
  ComputeFee: 'computeFee',
  /** Signs and sends a trade that the user has approved. */
  SignAndSendTransaction: 'signAndSendTransaction',
  /** Signs the message that joins an account to the rewards, and no other text. */
  SignRewardsMessage: 'signRewardsMessage',
} as const;

/** Why an amount or a recipient is not accepted. */
export const InputFaultCode = {
  Required: 'required',
  /** Not a number, or not above zero. */
  Invalid: 'invalid',
  TooManyDecimals: 'too-many-decimals',
  InsufficientBalance: 'insufficient-balance',
  /** There is not enough of the coin that pays the fee. */
  InsufficientForFee: 'insufficient-for-fee',
  /** The amount is below the chain's minimum. */
  TooSmall: 'too-small',
  /** The rest would be less than the chain requires in an account. */
  BelowReserve: 'below-reserve',
  InvalidAddress: 'invalid-address',
  /** The recipient cannot receive this asset. */
  RecipientCannotReceive: 'recipient-cannot-receive',
  InvalidMemo: 'invalid-memo',
  /** The chain or its node did not answer, so the input could not be checked. */
  Unavailable: 'unavailable',
} as const;
export type InputFaultCode = (typeof InputFaultCode)[keyof typeof InputFaultCode];

/** `message` is shown to the user, in their language. */
export type InputFault = { code: InputFaultCode; message: string };
export type InputAnswer = { valid: boolean; errors: InputFault[] };
export type AmountInput = { value: string; accountId: string; assetId?: CaipAssetType };

/** The kinds differ on chain: a recipient that expects a number does not find it in a text memo. */
export type MemoKind = 'text' | 'number';

export type ConfirmSendParams = {
  fromAccountId: string;
  toAddress: string;
  amount: string;
  assetId: CaipAssetType;
  /** Sends the maximum at the time of signing, whatever `amount` says. */
  isMax?: boolean;
  memo?: string;
  /** The memo's type, on chains with several types. A text if absent. */
  memoKind?: MemoKind;
  /** The wallet's name for the payment, for `findSent`. */
  reference?: string;
};
/**
 * A payment counts as submitted even if its broadcast got no answer: the Moxel follows it, and never makes it twice.
 */
export type ConfirmSendAnswer =
  { status: 'submitted'; transactionId: string } | { status: 'declined' } | { status: 'refused'; errors: InputFault[] };

export type WalletMoxelAnswers = {
  onAmountInput: { params: AmountInput; answer: InputAnswer };
  onAddressInput: { params: { value: string; accountId: string; assetId?: CaipAssetType }; answer: InputAnswer };
  getSpendable: { params: { accountId: string; assetId: CaipAssetType }; answer: { amount: string } };
  confirmSend: { params: ConfirmSendParams; answer: ConfirmSendAnswer };
  findSent: { params: { accountId: string; reference: string }; answer: { transactionId: string | null } };
  computeFee: {
    params: { transaction: string; accountId: string; scope: CaipChainId; options?: Record<string, Json> };
    answer: { type: 'base' | 'priority'; asset: AssetAmount }[];
  };
  signAndSendTransaction: {
    params: { transaction: string; accountId: string; scope: CaipChainId; options?: Record<string, Json> };
    answer: { transactionId: string };
  };
  /** `message` is Base64-encoded. */
  signRewardsMessage: { params: { accountId: string; message: string }; answer: { signature: string } };
};

type AssetAmount = { fungible: true; type: CaipAssetType; unit: string; amount: string };
