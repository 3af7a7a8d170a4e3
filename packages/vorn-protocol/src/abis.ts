/** VORN, the settlement token and the payment assets are plain ERC-20 tokens. */
export { erc20Abi as VORN_TOKEN_ABI } from 'viem';
