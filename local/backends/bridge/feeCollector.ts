import { accountOf } from '../../chain/keys';

/** Gets the product's fee of every trade. */
export const feeCollector = accountOf('swap fees').address;
