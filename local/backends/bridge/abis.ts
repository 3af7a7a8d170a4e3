/*
 * Declares the interfaces of three contracts as readable signatures, which viem parses into typed
 * ABIs. Each list is parsed on its own, so shared structs are repeated and must be changed
 * together: the order and types of their members determine the encoding.
 */
import { parseAbi } from 'viem';

/**
 * The payable functions can receive the chain's coin along with the call. The view functions can
 * be read without a transaction.
 */
export const routerAbi = parseAbi([
  'struct Pool { uint256 market; address[2] tokens; uint256[2] amounts; }',
  'struct Cut { address to; uint256 amount; }',
  'struct Trade { uint256 market; address[] path; uint256 amount; Cut[] cuts; Cut[] lateCuts; uint256 minimum; address recipient; uint256 deadline; }',
  'function stock(Pool[] pools) payable',
  'function preview(uint256 market, address[] path, uint256 amount) view returns (uint256)',
  'function reserves(uint256 market, address token, address other) view returns (uint256)',
  'function trade(Trade order) payable returns (uint256)',
]);

/**
 * Indexed members become log topics, so deposits can be filtered by quote or depositor; token and
 * amount are in the log's data.
 */
export const bridgeAbi = parseAbi([
  'struct Cut { address to; uint256 amount; }',
  'function deposit(bytes32 quote, address token, uint256 amount, Cut[] cuts, uint256 carriage, address carrier) payable',
  'function settle(bytes32 id, address token, address recipient, uint256 amount) payable',
  'event Deposited(bytes32 indexed quote, address indexed depositor, address token, uint256 amount)',
]);

/**
 * `route` has the same members as the router's `Trade`. Changing a member's type also changes the
 * selector of `fill`.
 */
export const settlementAbi = parseAbi([
  'struct Cut { address to; uint256 amount; }',
  'struct Trade { uint256 market; address[] path; uint256 amount; Cut[] cuts; Cut[] lateCuts; uint256 minimum; address recipient; uint256 deadline; }',
  'struct Order { address sellToken; address buyToken; address receiver; uint256 sellAmount; uint256 buyAmount; uint32 validTo; bytes32 appData; uint256 feeAmount; string kind; bool partiallyFillable; }',
  'function fill(Order order, bytes signature, address router, Trade route)',
  'event Filled(bytes32 indexed order, address indexed owner, uint256 bought)',
]);
