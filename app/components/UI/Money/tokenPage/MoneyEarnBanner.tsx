import { Button, ButtonIcon, Icon, IconSize, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { TokenAvatar } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import { openFastStorage } from '~/platform/fast-storage';
import {
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { useMoneyCtaVisibility } from '../deposit/ctaVisibility';
import { getTokenKey } from '../deposit/eligibleAssets';
import { openMoneyTab } from '../navigation';
import { redirectToOnboardingIfNeeded } from '../onboarding/redirectToOnboardingIfNeeded';
import { useVaultApy } from '../queries/useVaultApy';
import { MoneyEarnBannerTestIds as ids } from '../testIds';

type BannerAsset = { address?: string; chainId?: string; symbol?: string; name?: string; image?: string };
type WholeAsset = BannerAsset & { address: string; chainId: string };

/** Advertises the money account on a token's page. Once closed, it stays closed for this token. */
export function MoneyEarnBanner({ asset }: { asset: BannerAsset }) {
  const { address, chainId } = asset;
  const { shouldShowMoneyEarnBanner } = useMoneyCtaVisibility();
  const tokenKey = useMemo(
    () => (address && chainId ? getTokenKey({ address, chainId }) : undefined),
    [address, chainId],
  );
  if (!address || !chainId || !tokenKey || !shouldShowMoneyEarnBanner(asset)) return null;
  return <Content key={tokenKey} asset={{ ...asset, address, chainId }} tokenKey={tokenKey} />;
}

function Content({ asset, tokenKey }: { asset: WholeAsset; tokenKey: string }) {
  const tw = useTailwind();
  const { symbol = '' } = asset;
  const [isClosed, setClosed] = useState(() => readClosed().includes(tokenKey));
  const { apyText } = useVaultApy();
  const { trackButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.TOKEN_DETAILS });
  if (isClosed) return null;
  const close = () => {
    setClosed(true);
    noteClosed(tokenKey);
  };
  const open = () => {
    const wasRedirected = redirectToOnboardingIfNeeded({});
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent: wasRedirected
        ? MONEY_BUTTON_INTENTS.GO_TO_MONEY_ONBOARDING
        : MONEY_BUTTON_INTENTS.GO_TO_MONEY_HOME,
      component_name: COMPONENT_NAMES.MONEY_EARN_BANNER,
      label_key: 'money.earn_banner.button',
      redirect_target: wasRedirected ? SCREEN_NAMES.MONEY_ONBOARDING : SCREEN_NAMES.MONEY_HOME,
    });
    if (!wasRedirected) openMoneyTab('earn_banner');
  };
  return (
    <View style={tw('mt-4 gap-3 rounded-2xl bg-section p-4')} testID={ids.CONTAINER}>
      <View style={tw('flex-row items-start gap-3')}>
        <View style={tw('flex-row items-center gap-1')} aria-hidden importantForAccessibility="no-hide-descendants">
          <View testID={ids.SOURCE_TOKEN_IMAGE}>
            <TokenAvatar
              address={asset.address}
              chainId={asset.chainId}
              name={asset.name || symbol}
              image={asset.image}
              size="md"
              hasBadge={false}
            />
          </View>
          <View testID={ids.TOKEN_ICON}>
            <Icon name="Kusd" size={IconSize.Lg} />
          </View>
        </View>
        <View style={tw('flex-1')}>
          <Text fontWeight="medium" testID={ids.TITLE}>
            {apyText ? strings('money.earn_banner.title', { apy: apyText }) : strings('money.earn_banner.title_no_apy')}
          </Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.DESCRIPTION}>
            {strings('money.earn_banner.description', { symbol })}
          </Text>
        </View>
        <ButtonIcon
          iconName="Close"
          size="sm"
          accessibilityLabel={strings('money.close')}
          onPress={close}
          testID={ids.CLOSE_BUTTON}
        />
      </View>
      <Button size="sm" variant="secondary" twClassName="self-start bg-default" onPress={open} testID={ids.CTA}>
        {strings('money.earn_banner.button')}
      </Button>
    </View>
  );
}

const MOST_KEPT = 200;

const CLOSED = 'closedBanners';
const storage = () => openFastStorage('money');

const readClosed = (): string[] => (storage().get(CLOSED) ?? '').split(' ').filter(Boolean);

function noteClosed(tokenKey: string): void {
  const kept = [...new Set([...readClosed(), tokenKey])].slice(-MOST_KEPT);
  storage().set(CLOSED, kept.join(' '));
}
