export { convertKusdClaimAmount, getClaimPayoutFromReceipt } from './claims';
export { getTokenDisplaySymbol, resolveKusdTransferMeta } from './transfers';
