import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { EngineHolder } from '~/core/Engine/holder';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { openSession } from '../headless/sessions';
import { RAMP_SCREENS } from '../routes';

export const control = controlWorld(worldUrl);
const walletAddress = testWallets.new.addresses[0];
const assetId = 'eip155:1/slip44:60';

/** Buys for 100 dollars with a provider whose page plays the script, and writes down what the buying feature hears. */
export async function checkOut({
  script = () => '',
  status,
  isForFeature = true,
}: {
  script?: (orderId: string) => string;
  status?: number;
  isForFeature?: boolean;
}) {
  await renderFeature({ screens: RAMP_SCREENS }, testWallets.new);
  const { RampsController } = EngineHolder.context;
  await RampsController.init();
  const { success } = await RampsController.getQuotes({
    assetId,
    amount: 100,
    walletAddress,
    paymentMethods: ['/payments/debit-credit-card'],
    providers: ['/providers/paylane'],
  });
  const quote = success[0]!;
  const { orderId } = await RampsController.getBuyWidgetUrl(quote.quote.buyURL!);
  const heard: string[] = [];
  const { sessionId } = openSession(
    { quote, assetId, amount: 100, rampSurface: 'money_account' },
    {
      onOrderCreated: (id) => heard.push(id),
      onError: ({ message }) => heard.push(message),
      onClose: ({ reason }) => heard.push(reason),
    },
  );
  const html = `<!doctype html><p>Provider</p><script>${script(orderId!)}</script>`;
  const url = await control.run('sites', 'publish', { site: 'paylane', html, status });
  const checkout = { url, orderId, providerCode: 'paylane', providerName: 'Paylane', walletAddress };
  const params = { ...checkout, ...(isForFeature && { headlessSessionId: sessionId }) };
  const { RAMP } = RouteNames;
  const target = { screen: RAMP.TOKEN_SELECTION_ROOT, params: { screen: RAMP.CHECKOUT, params } };
  NavigationHolder.navigation?.navigate(RAMP.TOKEN_SELECTION, target);
  return { heard, orderId: orderId! };
}
