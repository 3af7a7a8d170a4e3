/*
 * Describes the contracts' functions and events as readable signatures, which viem's `parseAbi`
 * turns into typed ABIs when the module loads. Types and their order determine the selectors,
 * event topics and encoding, so they must match the contracts exactly. Parameter names do not
 * affect these, but they become the keys of decoded arguments, such as `args.making` in the
 * ledger.
 */
import { parseAbi } from 'viem';

/**
 * `parseAbi` resolves a struct within the same call, so this string has to be in the list that
 * uses `Order`.
 */
const ORDER =
  'struct Order { uint256 salt; address maker; address signer; uint256 tokenId; uint256 makerAmount; uint256 takerAmount; uint8 side; uint8 signatureType; uint256 timestamp; bytes32 metadata; bytes32 builder; }';

/**
 * In `OrderFilled` the indexed fields travel as topics and the rest as data; a changed `indexed`
 * mark would break decoding.
 */
export const exchangeAbi = parseAbi([
  ORDER,
  'function hashOrder(Order order) view returns (bytes32)',
  'function isSignatureValid(Order order, bytes signature) view returns (bool)',
  'function settle(Order order, bytes signature, bytes32 conditionId, uint256 making, uint256 taking, uint256 fee)',
  'event OrderFilled(bytes32 indexed orderHash, address indexed maker, uint8 side, uint256 tokenId, uint256 making, uint256 taking, uint256 fee)',
]);

/**
 * This `PayoutRedemption` has other parameter types than the adapter's event of the same name.
 * Their topics differ, which is why the ledger parses the logs once with each ABI.
 */
export const outcomeTokensAbi = parseAbi([
  'function balanceOf(address owner, uint256 id) view returns (uint256)',
  'function isApprovedForAll(address owner, address operator) view returns (bool)',
  'function setApprovalForAll(address operator, bool approved)',
  'function reportPayouts(bytes32 conditionId, uint256[] payouts)',
  'function redeemPositions(address collateral, bytes32 parentCollectionId, bytes32 conditionId, uint256[] indexSets)',
  'event TransferSingle(address indexed operator, address indexed from, address indexed to, uint256 id, uint256 amount)',
  'event PayoutRedemption(address indexed redeemer, address indexed collateralToken, bytes32 indexed parentCollectionId, bytes32 conditionId, uint256[] indexSets, uint256 payout)',
]);

export const negRiskAdapterAbi = parseAbi([
  'function redeemPositions(bytes32 conditionId, uint256[] amounts)',
  'event PayoutRedemption(address indexed redeemer, bytes32 indexed conditionId, uint256[] amounts, uint256 payout)',
]);

export const safeFactoryAbi = parseAbi([
  'function adopt(address owner)',
  'function computeProxyAddress(address owner) view returns (address)',
  'event ProxyCreation(address proxy, address owner)',
]);

/**
 * The structs nest: `PermitTransferFrom` contains `TokenPermissions`, so callers pass `permitted`
 * as an object of its own.
 */
export const permit2Abi = parseAbi([
  'struct TokenPermissions { address token; uint256 amount; }',
  'struct PermitTransferFrom { TokenPermissions permitted; uint256 nonce; uint256 deadline; }',
  'struct SignatureTransferDetails { address to; uint256 requestedAmount; }',
  'function permitTransferFrom(PermitTransferFrom permit, SignatureTransferDetails details, address owner, bytes signature)',
]);

/**
 * `execute` takes a list of calls, each with its own target, value and data.
 */
export const depositWalletAbi = parseAbi([
  'struct Call { address target; uint256 value; bytes data; }',
  'function nonce() view returns (uint256)',
  'function owner() view returns (address)',
  'function execute(uint256 nonce, uint256 deadline, Call[] calls, bytes signature)',
]);

export const depositWalletFactoryAbi = parseAbi([
  'function BEACON() view returns (address)',
  'function useBeacon(address beacon)',
  'function deploy(address owner) returns (address)',
  'function walletOf(address owner) view returns (address)',
]);
