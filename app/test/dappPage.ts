import { BrowserProvider, verifyMessage as verifyWithEthers } from 'ethers';
import { createStore } from 'mipd';
import { createPublicClient, createWalletClient, custom, parseEther, verifyMessage, verifyTypedData } from 'viem';
import { mainnet } from 'viem/chains';

// Runs in its own page like a dapp: it detects the wallet, connects, signs and pays.
const report = (data: unknown) =>
  (window as never as { ReactNativeWebView: { postMessage(text: string): void } }).ReactNativeWebView.postMessage(
    JSON.stringify({ name: 'report', data }),
  );

async function visit(): Promise<void> {
  const [found] = createStore().getProviders();
  if (!found) throw new Error('No wallet was found');
  report(`found ${found.info.name}`);
  const transport = custom(found.provider as never);
  const client = createWalletClient({ chain: mainnet, transport });
  const [account] = await client.requestAddresses();
  if (!account) throw new Error('Nothing was connected');
  report(`connected ${account}`);
  const signature = await client.signMessage({ account, message: 'Ahoy' });
  report(`signed ${await verifyMessage({ address: account, message: 'Ahoy', signature })}`);
  const signer = await new BrowserProvider(found.provider as never).getSigner();
  const second = await signer.signMessage('Again');
  report(`signed again ${verifyWithEthers('Again', second) === account}`);
  const note = {
    domain: { name: 'Harbor', chainId: 1 },
    types: { Note: [{ name: 'text', type: 'string' }] },
    primaryType: 'Note',
    message: { text: 'Ahoy' },
  } as const;
  const typed = await client.signTypedData({ account, ...note });
  report(`signed data ${await verifyTypedData({ address: account, signature: typed, ...note })}`);
  const hash = await client.sendTransaction({ account, to: `0x${'99'.repeat(20)}`, value: parseEther('0.25') });
  const reader = createPublicClient({ chain: mainnet, transport, pollingInterval: 100 });
  const { status } = await reader.waitForTransactionReceipt({ hash });
  report(`paid ${status}`);
}

visit().catch((error) => report(`failed: ${error.message}`));
