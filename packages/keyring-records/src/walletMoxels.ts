import type { CaipAssetType, CaipChainId, Json } from '@nembra/primitives';

/*
 * What the wallet and the Moxels of its own accounts on other chains say to each other. Amounts are decimal texts in whole
 * coins or tokens.
 */

/** What such a Moxel answers on "onClientRequest", to the wallet alone. */
export const WalletMoxelMethod = {
  /** Whether an amount can be sent, while it is typed. */
  OnAmountInput: 'onAmountInput',
  /** Whether a text is an address of the chain, to which the asset can be sent. */
  OnAddressInput: 'onAddressInput',
  /** The most that can be sent, after the fee and what has to stay. */
  GetSpendable: 'getSpendable',
  /** Shows the payment, and makes it once the user has agreed. */
  ConfirmSend: 'confirmSend',
  /** What has left under a reference, after an answer that never came. After "nothing" nothing will leave under it. */
  FindSent: 'findSent',
  /** The fee of a transaction that a service has built. */
  ComputeFee: 'computeFee',
  /** Signs and sends a trade that the user has agreed to. */
  SignAndSendTransaction: 'signAndSendTransaction',
  /** Signs the text by which an account joins the rewards, and no other. */
  SignRewardsMessage: 'signRewardsMessage',
} as const;

/** Why an amount or a recipient cannot be. */
export const InputFaultCode = {
  Required: 'required',
  /** Not a number, or not above zero. */
  Invalid: 'invalid',
  TooManyDecimals: 'too-many-decimals',
  InsufficientBalance: 'insufficient-balance',
  /** The coin that pays the fee is short. */
  InsufficientForFee: 'insufficient-for-fee',
  /** So little that the chain does not carry it. */
  TooSmall: 'too-small',
  /** What stays would be less than the chain lets an account hold. */
  BelowReserve: 'below-reserve',
  InvalidAddress: 'invalid-address',
  /** The recipient cannot receive this asset. */
  RecipientCannotReceive: 'recipient-cannot-receive',
  InvalidMemo: 'invalid-memo',
  /** The chain or its node did not answer; nothing is known. */
  Unavailable: 'unavailable',
} as const;
export type InputFaultCode = (typeof InputFaultCode)[keyof typeof InputFaultCode];

/** `message` is for people, in their language. */
export type InputFault = { code: InputFaultCode; message: string };
export type InputAnswer = { valid: boolean; errors: InputFault[] };
export type AmountInput = { value: string; accountId: string; assetId?: CaipAssetType };

/** Whoever looks for a number does not find the same digits in a text. */
export type MemoKind = 'text' | 'number';

export type ConfirmSendParams = {
  fromAccountId: string;
  toAddress: string;
  amount: string;
  assetId: CaipAssetType;
  /** Sends all that can be sent when it is signed, whatever `amount` says. */
  isMax?: boolean;
  memo?: string;
  /** How the chain carries the memo, where it knows several ways. A text when it is not said. */
  memoKind?: MemoKind;
  /** By which `findSent` knows the payment. */
  reference?: string;
};
/** A payment whose broadcast nobody answered counts as submitted: the Moxel follows it, and never makes it twice. */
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
  /** `message` is the Base64 form of its text. */
  signRewardsMessage: { params: { accountId: string; message: string }; answer: { signature: string } };
};

type AssetAmount = { fungible: true; type: CaipAssetType; unit: string; amount: string };
