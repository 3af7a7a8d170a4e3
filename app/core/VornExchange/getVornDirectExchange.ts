/*
 * Shares one exchange service per wallet and chain between screens.
 */
import { perVornWallet } from '~/core/VornWallet';
import { VornDirectExchange } from './VornDirectExchange';

export const getVornDirectExchange = perVornWallet((context, watch) => new VornDirectExchange(context, watch));
