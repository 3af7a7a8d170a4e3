import { CardType } from '@nembra/card-controller';
import {
  BannerAlert,
  Button,
  FontWeight,
  SensitiveText,
  SensitiveTextLength,
  Spinner,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { MetalCardImage, useIsCardDataOutdated, VirtualCardImage } from '~/components/UI/Card';
import { KestlyticsEvents } from '~/core/Analytics';
import { useMoneyShareWorth } from '~/hooks/useMoneyShareWorth';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardActiveProviderId, selectCardFundingTokens, selectCardHomeData } from '~/selectors/cardController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { useAnalytics } from '~/util/analytics';
import { CardActions, CardScreens, withCardProvider } from '~/util/card';
import { moneyFormatBalance } from '~/util/money';
import { MoneySectionHeader } from '../home/MoneySectionHeader';
import { useMoneyBalance } from '../queries/useMoneyBalance';
import { useVaultApy } from '../queries/useVaultApy';
import { MoneyNembraCardTestIds as ids } from '../testIds';
import { CheckBullet } from './CheckBullet';
import type { MoneyNembraCardMode } from './deriveMoneyNembraCardMode';
import { FLAT_BANNER_ALERT_STYLE } from './flatBanner';
import { MoneyCardTilt } from './MoneyCardTilt';
import { useCardLink } from './useCardLink';

const { CARD } = RouteNames;

/** Shows the card that pays from the money account, or offers to get or link one. */
export function MoneyNembraCard({ mode }: { mode: MoneyNembraCardMode }) {
  return (
    <View testID={ids.CONTAINER}>
      <MoneySectionHeader title={strings('money.card_section.title')} />
      <Content mode={mode} />
    </View>
  );
}

function Content({ mode }: { mode: MoneyNembraCardMode }) {
  const tw = useTailwind();
  switch (mode) {
    case 'loading':
      return (
        <View style={tw('items-start py-4')} testID={ids.LOADING_SPINNER}>
          <Spinner />
        </View>
      );
    case 'manage':
      return <ManageContent />;
    case 'link':
      return <LinkContent />;
    case 'verifying':
      return (
        <BannerAlert
          severity="info"
          style={FLAT_BANNER_ALERT_STYLE}
          title={strings('money.card_section.verifying')}
          description={strings('money.card_section.verifying_text')}
          testID={ids.VERIFYING_BANNER}
        />
      );
    case 'upsell':
      return <OfferContent />;
  }
}

function useCardButton() {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const providerId = useSelector(selectCardActiveProviderId);
  return (action: string, open: () => void) => () => {
    const properties = withCardProvider(providerId, { screen: CardScreens.MONEY_HOME, action });
    trackEvent(createEventBuilder(KestlyticsEvents.CARD_BUTTON_CLICKED).addProperties(properties).build());
    open();
  };
}

type CardRowProps = {
  picture: ReactNode;
  title: ReactNode;
  text: string;
  button: { label: string; accessibilityLabel: string; onPress: () => void; testID?: string };
  testID: string;
};

function CardRow({ picture, title, text, button, testID }: CardRowProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  return (
    <View style={tw('min-h-15 flex-row items-center gap-4', isEnlarged && 'flex-wrap')} testID={testID}>
      <View style={{ width: 64, aspectRatio: 851 / 540 }} aria-hidden>
        {picture}
      </View>
      {/* Beside the button, enlarged words would break between letters. */}
      <View style={isEnlarged ? { flexGrow: 1, flexShrink: 1, flexBasis: '60%' } : tw('flex-1')}>
        {title}
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {text}
        </Text>
      </View>
      <Button
        variant="secondary"
        size="md"
        twClassName="self-center"
        onPress={button.onPress}
        accessibilityLabel={button.accessibilityLabel}
        testID={button.testID}
      >
        {button.label}
      </Button>
    </View>
  );
}

const RowTitle = ({ children }: { children: string }) => <Text fontWeight={FontWeight.Medium}>{children}</Text>;

function ManageContent() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const press = useCardButton();
  const isHidden = useSelector(selectPrivacyMode);
  const spendable = useSpendable();
  const type = useSelector(selectCardHomeData)?.card?.type;
  const isMetal = type === CardType.METAL || type === CardType.PHYSICAL;
  return (
    <View style={tw('gap-3')} testID={ids.MANAGE_CONTAINER}>
      <CardRow
        picture={isMetal ? <MetalCardImage /> : <VirtualCardImage />}
        title={
          <SensitiveText
            isHidden={isHidden}
            length={SensitiveTextLength.Medium}
            fontWeight={FontWeight.Medium}
            testID={ids.MANAGE_BALANCE}
          >
            {spendable ? moneyFormatBalance(spendable) : strings('money.card_section.unknown')}
          </SensitiveText>
        }
        text={strings('money.card_section.to_spend')}
        button={{
          label: strings('money.card_section.manage'),
          accessibilityLabel: strings('money.card_section.manage_card'),
          onPress: press(CardActions.MONEY_HOME_MANAGE_CARD_BUTTON, () => navigate(CARD.ROOT)),
          testID: ids.MANAGE_BUTTON,
        }}
        testID={ids.MANAGE_BALANCE_ROW}
      />
      {type === CardType.VIRTUAL ? (
        <MetalCardRow
          onOrder={() => navigate(CARD.ROOT, { screen: CARD.HOME, params: { screen: CARD.CHOOSE_YOUR_CARD } })}
          testID={ids.MANAGE_METAL_ROW}
          buttonTestID={ids.MANAGE_METAL_GET_NOW}
        />
      ) : null}
    </View>
  );
}

/**
 * The most that the next purchase can cost: the balance, or the card's remaining limit if that is lower. Undefined
 * while the limit is not known: the user is not signed in to the card, or another phone may have unlinked it.
 */
function useSpendable(): BigNumber | undefined {
  const isOutdated = useIsCardDataOutdated();
  const { balance } = useMoneyBalance();
  const token = useSelector(selectCardFundingTokens).find(({ isMoneyAccountEntry }) => isMoneyAccountEntry);
  // The issuer counts the limit in vault shares.
  const worth = useMoneyShareWorth({ isNeeded: token !== undefined });
  if (!balance || !token || isOutdated) return undefined;
  const limit = new BigNumber(token.spendingCap).times(worth ?? 1);
  return limit.isFinite() ? BigNumber.min(balance, limit) : balance;
}

type MetalCardRowProps = { onOrder: () => void; testID: string; buttonTestID?: string };

function MetalCardRow({ onOrder, testID, buttonTestID }: MetalCardRowProps) {
  const press = useCardButton();
  return (
    <CardRow
      picture={<MetalCardImage />}
      title={<RowTitle>{strings('money.card_section.metal')}</RowTitle>}
      text={strings('money.card_section.metal_text')}
      button={{
        label: strings('money.card_section.get_now'),
        accessibilityLabel: strings('money.card_section.get_metal'),
        onPress: press(CardActions.MONEY_HOME_METAL_CARD_BUTTON, onOrder),
        testID: buttonTestID,
      }}
      testID={testID}
    />
  );
}

function LinkContent() {
  const tw = useTailwind();
  const press = useCardButton();
  const linkCard = useCardLink();
  const { apyText } = useVaultApy();
  return (
    <View style={tw('gap-4')} testID={ids.LINK_CONTAINER}>
      <Text color={TextColor.TextAlternative} testID={ids.LINK_SUBTITLE}>
        {strings('money.card_section.link_text')}
      </Text>
      <View style={tw('items-start')} testID={ids.LINK_CARD_IMAGE}>
        <MoneyCardTilt />
      </View>
      <View style={tw('gap-1')}>
        <CheckBullet text={strings('money.card_section.link_cashback')} testID={ids.LINK_BULLET_CASHBACK} />
        <CheckBullet
          text={
            apyText
              ? strings('money.card_section.link_apy', { apy: strings('money.apy', { apy: apyText }) })
              : strings('money.card_section.link_apy_unknown')
          }
          testID={ids.LINK_BULLET_APY}
        />
      </View>
      <Button
        isFullWidth
        variant="secondary"
        onPress={press(CardActions.MONEY_HOME_LINK_CARD_BUTTON, linkCard)}
        testID={ids.LINK_BUTTON}
      >
        {strings('money.card_section.link_button')}
      </Button>
    </View>
  );
}

function OfferContent() {
  const tw = useTailwind();
  const press = useCardButton();
  const getCard = useCardLink();
  return (
    <View style={tw('gap-3')}>
      <CardRow
        picture={<VirtualCardImage />}
        title={<RowTitle>{strings('money.card_section.virtual')}</RowTitle>}
        text={strings('money.card_section.virtual_text')}
        button={{
          label: strings('money.card_section.get_now'),
          accessibilityLabel: strings('money.card_section.get_virtual'),
          onPress: press(CardActions.MONEY_HOME_VIRTUAL_CARD_BUTTON, getCard),
        }}
        testID={ids.VIRTUAL_CARD_ROW}
      />
      {/* Only cardholders can order a metal card; everyone starts with the virtual one. */}
      <MetalCardRow onOrder={getCard} testID={ids.METAL_CARD_ROW} />
    </View>
  );
}
