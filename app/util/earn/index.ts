export { formatPercent } from './formatPercent';
export { type ApyData, getApyData } from './getApyData';
