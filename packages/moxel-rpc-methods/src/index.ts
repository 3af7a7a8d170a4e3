export { handlerEndowments } from './handlerEndowments';
export { MoxelCaveatType, MoxelEndowments, WALLET_MOXEL_PERMISSION_KEY } from './names';
