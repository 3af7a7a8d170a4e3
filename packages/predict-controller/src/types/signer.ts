import type { Hex } from '@nembra/primitives';

export type PredictTypedData = {
  domain: Record<string, unknown>;
  types: Record<string, readonly { name: string; type: string }[]>;
  primaryType: string;
  message: Record<string, unknown>;
};

/** Signs as the owner of a trading wallet. */
export type PredictSigner = {
  address: Hex;
  signTypedMessage(params: { from: string; data: PredictTypedData }, version: 'V4'): Promise<string>;
  signPersonalMessage(params: { from: string; data: string }): Promise<string>;
};
