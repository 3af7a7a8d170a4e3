export { usePerpsDepositAlert } from './usePerpsDepositAlert';
