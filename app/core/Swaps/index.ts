export { fetchTokenExchangeRates, getTokenExchangeRate, type TokenPrices } from './prices';
