import { ProviderBuyFeatureBrowserEnum } from './enums';
import type { Provider } from './types';
import { lastSegment } from './utilities';

export type WidgetInformation = { url: string; browser?: ProviderBuyFeatureBrowserEnum; orderId?: string };
export type WidgetOpener = (
  browser: ProviderBuyFeatureBrowserEnum,
  redirectUrl: string,
) => Promise<WidgetInformation | null>;

/** Leads from a selected quote to the provider's checkout page. */
export class BuyAction {
  constructor(
    readonly createWidget: (redirectUrl: string) => Promise<WidgetInformation | null>,
    readonly browser: ProviderBuyFeatureBrowserEnum,
  ) {}

  static build(
    open: WidgetOpener,
    provider: Provider,
    options?: { browser?: ProviderBuyFeatureBrowserEnum | null },
  ): BuyAction {
    const browser = options?.browser ?? provider.features?.buy?.browser ?? ProviderBuyFeatureBrowserEnum.AppBrowser;
    return new BuyAction(
      async (redirectUrl) => open(browser, BuyAction.transformRedirectUrl(provider, redirectUrl)),
      browser,
    );
  }

  static transformRedirectUrl(provider: Provider, redirectUrl: string): string {
    return redirectUrl
      .replace('{providerCode}', () => BuyAction.getProviderCode(provider))
      .replace('{providerId}', () => provider.id);
  }

  static getProviderCode({ id }: Provider): string {
    return lastSegment(id);
  }
}
