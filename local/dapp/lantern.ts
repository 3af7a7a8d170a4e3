import { BrowserProvider, formatEther, parseEther, verifyMessage } from 'ethers';
import { act, byId, CHAIN_NAMES, findWallet, type Provider, shorten } from './session';

const FRIEND = `0x${'7c4e'.repeat(10)}`;

const { provider } = await findWallet();
const wallet = provider as unknown as Provider;
/** Creates a provider for each use, because one from before a change of network refuses to work. */
const connection = () => new BrowserProvider(wallet as never);

async function follow(): Promise<void> {
  const [account] = await connection().listAccounts();
  const { chainId } = await connection().getNetwork();
  byId('connect').textContent = account ? 'Disconnect' : 'Connect';
  byId('account').textContent = account ? shorten(account.address) : 'Not connected';
  byId('network').textContent = CHAIN_NAMES[Number(chainId)] ?? `Chain ${chainId}`;
  const balance = account && (await connection().getBalance(account.address));
  byId('balance').textContent = balance === undefined ? '–' : `${Number(formatEther(balance)).toFixed(4)} ETH`;
}

const ACTIONS: Record<string, () => Promise<{ title: string; detail?: string }>> = {
  async 'Sign a message'() {
    const signer = await connection().getSigner();
    const signature = await signer.signMessage('Welcome to Lantern');
    if (verifyMessage('Welcome to Lantern', signature) !== signer.address)
      throw new Error('The signature is not yours');
    return { title: 'Message signed and verified', detail: shorten(signature) };
  },
  async Pay() {
    const signer = await connection().getSigner();
    const payment = await signer.sendTransaction({ to: FRIEND, value: parseEther('0.01') });
    await payment.wait();
    void follow();
    return { title: 'Paid 0.01 ETH', detail: shorten(payment.hash) };
  },
};

byId('connect').onclick = () =>
  act('Connect', async () => {
    const isConnected = (await connection().listAccounts()).length > 0;
    if (isConnected) await wallet.request({ method: 'wallet_revokePermissions', params: [{ eth_accounts: {} }] });
    else await connection().getSigner();
    await follow();
    return { title: isConnected ? 'Disconnected' : 'Connected' };
  });
byId('actions').append(
  ...Object.entries(ACTIONS).map(([title, work]) => {
    const button = Object.assign(document.createElement('button'), { textContent: title });
    button.onclick = () => act(title, work);
    return button;
  }),
);
byId<HTMLButtonElement>('connect').disabled = false;
for (const event of ['accountsChanged', 'chainChanged']) wallet.on(event, () => void follow());
await follow();
