export type {
  Asset,
  Chain,
  ChainAccount,
  CoreTools,
  Movement,
  Outcome,
  PaymentOrder,
  Plan,
  SentTransaction,
  Services,
  SignedTransaction,
  SiteCall,
  SiteRequest,
} from './types';
export { Refusal } from './types';
