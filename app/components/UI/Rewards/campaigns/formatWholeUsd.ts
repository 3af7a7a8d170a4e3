import { BigNumber } from 'bignumber.js';
import { formatFiat } from '~/util/amounts';

/** Formats dollars as "$50,000" or "$12.50". */
export const formatWholeUsd = (dollars: number): string => formatFiat(new BigNumber(dollars), 'usd');
