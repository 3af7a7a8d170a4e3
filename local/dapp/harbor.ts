import {
  createPublicClient,
  createWalletClient,
  custom,
  defineChain,
  erc20Abi,
  formatEther,
  getAddress,
  type Hex,
  parseEther,
  parseUnits,
  verifyMessage,
  verifyTypedData,
} from 'viem';
import { permitContracts } from '../chain/permitContracts';
import { tokens } from '../chain/tokens';
import { createMoxelActions } from './moxels';
import { createOtherChainActions } from './otherChains';
import { act, byId, CHAIN_NAMES, findWallet, type Provider, shorten } from './session';

/** The recipient of transfers, and a contract that receives allowances. */
const FRIEND = getAddress(`0x${'7c4e'.repeat(10)}`);
const SPENDER = permitContracts.sharedAllowances;
const BALANCE_INTERVAL_MS = 3_000;
const WORLD_URL = document.documentElement.dataset.world ?? '';

const { provider, info } = await findWallet();
const wallet = provider as unknown as Provider;
const transport = custom(wallet);
const reader = createPublicClient({ transport, pollingInterval: 500 });

let account: Hex | undefined;
let chainId = 1;

const toChain = (id: number) =>
  defineChain({
    id,
    name: CHAIN_NAMES[id] ?? `Chain ${id}`,
    nativeCurrency: { name: 'Ether', symbol: 'ETH', decimals: 18 },
    rpcUrls: { default: { http: [`${WORLD_URL}/chains/${id}`] } },
  });
const signer = () => createWalletClient({ account, chain: toChain(chainId), transport });
function connected(): Hex {
  if (!account) throw new Error('Connect your wallet first');
  return account;
}

async function follow(): Promise<void> {
  byId('connect').textContent = account ? 'Disconnect' : 'Connect';
  byId('account').textContent = account ? shorten(account) : 'Not connected';
  byId('account').title = account ?? '';
  byId('network').textContent = CHAIN_NAMES[chainId] ?? `Chain ${chainId}`;
  const asked = account;
  const balance = asked && (await reader.getBalance({ address: asked }).catch(() => undefined));
  if (asked !== account) return;
  byId('balance').textContent = balance === undefined ? '–' : `${Number(formatEther(balance)).toFixed(4)} ETH`;
}

const ACTIONS: Record<string, () => Promise<{ title: string; detail?: string }>> = {
  async 'Sign a message'() {
    const address = connected();
    const message = 'Welcome to Harbor';
    const signature = await signer().signMessage({ account: address, message });
    if (!(await verifyMessage({ address, message, signature }))) throw new Error('The signature is not yours');
    return { title: 'Message signed and verified', detail: shorten(signature) };
  },
  async 'Sign a permit'() {
    const address = connected();
    const { dollar } = permitContracts;
    const nonce = await reader.readContract({
      address: dollar.address,
      abi: [
        {
          type: 'function',
          name: 'nonces',
          stateMutability: 'view',
          inputs: [{ name: 'owner', type: 'address' }],
          outputs: [{ name: '', type: 'uint256' }],
        },
      ],
      functionName: 'nonces',
      args: [address],
    });
    const permit = {
      domain: { name: dollar.name, version: '1', chainId: 1, verifyingContract: dollar.address },
      types: {
        Permit: [
          { name: 'owner', type: 'address' },
          { name: 'spender', type: 'address' },
          { name: 'value', type: 'uint256' },
          { name: 'nonce', type: 'uint256' },
          { name: 'deadline', type: 'uint256' },
        ],
      },
      primaryType: 'Permit',
      message: {
        owner: address,
        spender: FRIEND,
        value: parseUnits('25', dollar.decimals),
        nonce,
        deadline: BigInt(Math.floor(Date.now() / 1000) + 3600),
      },
    } as const;
    const signature = await signer().signTypedData({ account: address, ...permit });
    if (!(await verifyTypedData({ address, signature, ...permit }))) throw new Error('The signature is not yours');
    return { title: 'Permit signed and verified', detail: shorten(signature) };
  },
  async Pay() {
    const hash = await signer().sendTransaction({ account: connected(), to: FRIEND, value: parseEther('0.01') });
    return settle(hash, 'Paid 0.01 ETH');
  },
  async Approve() {
    const { address, decimals } = tokens.dollar;
    const hash = await signer().writeContract({
      account: connected(),
      address,
      abi: erc20Abi,
      functionName: 'approve',
      args: [SPENDER, parseUnits('50', decimals)],
    });
    return settle(hash, 'Approved 50 LUSD');
  },
  async 'Send a batch'() {
    const client = signer();
    const { id } = await client.sendCalls({
      account: connected(),
      calls: [
        { to: FRIEND, value: parseEther('0.002') },
        { to: FRIEND, value: parseEther('0.003') },
      ],
    });
    const { status } = await client.waitForCallsStatus({ id, timeout: 120_000 });
    if (status !== 'success') throw new Error('The batch has failed');
    return { title: 'Sent two payments at once', detail: shorten(id) };
  },
  async 'Suggest a token'() {
    const { address, symbol, decimals } = tokens.coin;
    await signer().watchAsset({ type: 'ERC20', options: { address, symbol, decimals } });
    return { title: `${symbol} is in your wallet` };
  },
  async 'Add a network'() {
    await signer().addChain({ chain: toChain(777) });
    return { title: 'Harbor Chain is in your wallet' };
  },
  async 'Switch network'() {
    const id = chainId === 1 ? 42161 : 1;
    await signer().switchChain({ id });
    return { title: `Now on ${CHAIN_NAMES[id]}` };
  },
};

async function settle(hash: Hex, title: string) {
  const { status } = await reader.waitForTransactionReceipt({ hash });
  if (status !== 'success') throw new Error('The payment has failed on the chain');
  void follow();
  return { title, detail: shorten(hash) };
}

async function connect() {
  [account] = await signer().requestAddresses();
  await follow();
  return { title: `Connected to ${info.name}`, detail: account && shorten(account) };
}

async function disconnect() {
  await wallet.request({ method: 'wallet_revokePermissions', params: [{ eth_accounts: {} }] });
  account = undefined;
  await follow();
  return { title: 'Disconnected' };
}

byId('connect').onclick = () => (account ? act('Disconnect', disconnect) : act('Connect', connect));
const toButtons = (actions: typeof ACTIONS) =>
  Object.entries(actions).map(([title, work]) => {
    const button = Object.assign(document.createElement('button'), { textContent: title });
    button.onclick = () => act(title, work);
    return button;
  });
byId('actions').append(
  ...toButtons(ACTIONS),
  Object.assign(document.createElement('h2'), { textContent: 'Other chains' }),
  ...toButtons(createOtherChainActions()),
  Object.assign(document.createElement('h2'), { textContent: 'Moxels' }),
  ...toButtons(createMoxelActions(wallet)),
);
byId<HTMLButtonElement>('connect').disabled = false;

wallet.on('accountsChanged', ([first]: Hex[]) => {
  account = first && getAddress(first);
  void follow();
});
wallet.on('chainChanged', (id: Hex) => {
  chainId = Number(id);
  void follow();
});
chainId = await reader.getChainId();
[account] = await signer().getAddresses();
await follow();
setInterval(() => void follow(), BALANCE_INTERVAL_MS);
