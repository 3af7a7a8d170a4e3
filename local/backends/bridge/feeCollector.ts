import { accountOf } from '../../chain/keys';

/** The address that receives the product's fee of every trade. */
export const feeCollector = accountOf('swap fees').address;
