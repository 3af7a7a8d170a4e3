export { convertKusdClaimAmount, getClaimPayoutFromReceipt } from './claims';
