import { expect, it, vi } from 'vitest';
import type { WebViewProps } from '~/platform/web-view';
import { getRampCallbackBaseUrl } from '~/util/ramps';
import { checkOut } from './testCheckout';

const phone = vi.hoisted(() => ({ page: undefined as WebViewProps | undefined }));
vi.mock('~/platform/web-view', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  WebView: (props: WebViewProps) => {
    phone.page = props;
    return null;
  },
}));

it('who has paid has come back, though the address of the return answers with an error before the page is told', async () => {
  const { heard, orderId } = await checkOut({});
  await vi.waitFor(() => expect(phone.page).toBeDefined(), 30_000);
  const url = `${getRampCallbackBaseUrl()}?orderId=${orderId}`;
  phone.page?.onHttpError?.({ url, statusCode: 500 });
  phone.page?.onNavigate?.({ url } as never);
  await vi.waitFor(() => expect(heard).toEqual([orderId, 'completed']), 30_000);
});
