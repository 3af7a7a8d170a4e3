import type { BridgeToken } from '@nembra/bridge-controller';

export type PostTradeParams = {
  sourceToken?: BridgeToken;
  destToken?: BridgeToken;
  /** In whole tokens, as typed. */
  sourceAmount?: string;
  destAmount?: string;
  location?: string;
  transactionMetaId?: string;
  transactionHash?: string;
};
