import { formatPrice } from '@nembra/predict-controller';

export const inDollars = (amount: number) => formatPrice(amount, { minimumDecimals: 2, maximumDecimals: 2 });
