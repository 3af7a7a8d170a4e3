import { InpageBridgeWeb3, type ProviderMessage } from '@nembra/page-provider';
import { ApprovalType } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { parseEther } from 'viem';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { BackgroundBridge } from '~/core/BackgroundBridge';
import { Engine } from '~/core/Engine';
import { getRpcMethodMiddleware } from '~/core/RPCMethods';
import { WebView, type WebViewHandle } from '~/platform/web-view';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { PermissionApproval } from '.';
import { PERMISSION_SHEETS } from './routes';
import { ConnectAccountBottomSheetSelectorsIDs as IDs } from './testIds';

const DAPP_SCRIPT = new URL('../../test/dappPage.ts', import.meta.url).href;
// The test server adds its helper to every module, and a page of another origin lacks it.
const TEST_HELPER = 'window.__vitest_browser_runner__ = { wrapDynamicImport: (load) => load() };';

const text = (current: string) => ({ current });

/** A browser tab with a page that is connected to the wallet's provider. */
function Tab({ url, onReport }: { url: string; onReport(report: unknown): void }) {
  const [isOpen, setOpen] = useState(false);
  const view = useRef<WebViewHandle>(null);
  const bridge = useRef<BackgroundBridge>(null);
  useEffect(() => () => bridge.current?.onDisconnect(), []);
  const connect = () =>
    new BackgroundBridge({
      url,
      webview: { injectScript: (script, origin) => view.current?.injectScript(script, origin) },
      getRpcMethodMiddleware: ({ getProviderState }) =>
        getRpcMethodMiddleware({
          hostname: new URL(url).origin,
          getProviderState,
          url: text(url),
          title: text('Harbor'),
          icon: text(''),
          analytics: {},
        }),
    });
  if (!isOpen) return <Text onPress={() => setOpen(true)}>Open Harbor</Text>;
  return (
    <View style={{ height: 200 }}>
      <WebView
        ref={view}
        source={{ url }}
        injectedScript={InpageBridgeWeb3}
        onMessage={({ data }) => {
          const message = JSON.parse(data) as ProviderMessage;
          bridge.current ??= connect();
          if (message.name === 'report') onReport(message.data);
          else bridge.current.onMessage(message);
        }}
      />
    </View>
  );
}

it('lets a page find the wallet, connect, sign and pay, with the user confirming in the sheets', async () => {
  const url = await controlWorld(worldUrl).run('sites', 'publish', {
    site: 'harbor',
    html: `<title>Harbor</title><script>${TEST_HELPER}</script><script type="module" src="${DAPP_SCRIPT}"></script>`,
  });
  const reports: unknown[] = [];
  const { chain, from } = await openPayingWallet({
    hosts: <Tab url={url} onReport={(report) => reports.push(report)} />,
    sheets: PERMISSION_SHEETS,
    tables: { confirm: () => ({ sheets: { [ApprovalType.RequestPermissions]: () => PermissionApproval } }) },
  });
  Engine.setSelectedAddress(from);
  await page.getByText('Open Harbor').click();
  await page.getByTestId(IDs.CONNECT_BUTTON).click();
  await expect.poll(() => reports).toEqual(['found Lumarin', `connected ${from}`]);
  for (const next of ['signed true', 'signed again true', 'signed data true', 'paid success']) {
    await page.getByRole('button', { name: 'Confirm' }).click();
    await expect.poll(() => reports.at(-1)).toBe(next);
  }
  expect(await chain.getBalance({ address: `0x${'99'.repeat(20)}` })).toBe(parseEther('0.25'));
});
