import { BigNumber } from 'bignumber.js';
import { formatFiat } from '~/util/amounts';

/** "$50,000", "$12.50". */
export const formatWholeUsd = (dollars: number): string => formatFiat(new BigNumber(dollars), 'usd');
