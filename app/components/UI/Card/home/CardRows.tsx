/*
 * Builds the list of settings below the card from three things: whether the owner is signed in,
 * what the issuer's capabilities offer, and the state of the card itself. Most rows only navigate,
 * while viewing the PIN first asks for authentication and signing out first asks for confirmation.
 * The legal and support rows have no condition, so they remain when the owner is signed out or has
 * no card. LimitRow and FreezeRow read their own data from hooks instead of taking it from here.
 */
import { type CardHomeData, CardProviderIds, CardStatus, CardType, FundingStatus } from '@nembra/card-controller';
import { formatTokenQuantity } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useContext } from 'react';
import { useSelector } from 'react-redux';
import { createModalConfirmationNavDetails } from '~/component-library/components/Modals/ModalConfirmation';
import { ToastContext } from '~/component-library/components/Toast';
import { useAuthentication } from '~/core/Authentication';
import { EngineHolder } from '~/core/Engine/holder';
import { useMask } from '~/hooks/useMask';
import { useMoneyShareWorth } from '~/hooks/useMoneyShareWorth';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  selectCardActiveProviderId,
  selectCardUserLocation,
  selectIsCardAuthenticated,
} from '~/selectors/cardController';
import { moneyFormatUsd } from '~/util/money';
import { openHelpLink } from '~/util/openHelpLink';
import { useCardCapabilities } from '../hooks/useCardCapabilities';
import { usePriorityToken } from '../hooks/usePriorityToken';
import { useRegistrationSettings } from '../hooks/useRegistrationSettings';
import { AddToWalletRow } from '../phoneWallet/AddToWalletRow';
import { createLegalNavigationDetails, createViewPinBottomSheetNavigationDetails } from '../sheets/navigationDetails';
import { withBiometricAuth } from '../sheets/withBiometricAuth';
import { CardHomeSelectors as ids } from '../testIds';
import { getCardSupportEmail } from '../util/issuerLinks';
import { FreezeRow } from './FreezeRow';
import { ManageCardListItem } from './ManageCardListItem';

const { CARD } = RouteNames;

/** The card's settings that its issuer offers. */
export function CardRows({ data: { card } }: { data: CardHomeData }) {
  // The whole navigation object is kept beside navigate because withBiometricAuth needs it.
  const navigation = useNavigation<NavigationReference>();
  const { navigate } = navigation;
  const { toastRef } = useContext(ToastContext);
  const { reauthenticate } = useAuthentication();
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const providerId = useSelector(selectCardActiveProviderId);
  const location = useSelector(selectCardUserLocation);
  const capabilities = useCardCapabilities();
  // These settings are wanted only for a signed-in owner with this provider. Their one use here is
  // to choose the support address, together with the location.
  const settings = useRegistrationSettings({ isWanted: isAuthenticated && providerId === CardProviderIds.Baanx });
  // Null when signed out, even if capabilities are known, so each row that tests offered
  // disappears through this single check.
  const offered = isAuthenticated ? capabilities : null;
  // A missing or blocked card hides both PIN rows and the account limit, but a frozen card still
  // counts as usable. The null check here is also what allows the PIN row below to read
  // card.hasPin.
  const isUsable = card !== null && card.status !== CardStatus.BLOCKED;

  // The sheet with the PIN opens only from onSuccess, so nothing else in this list leads to it
  // without authentication.
  const showPin = () =>
    withBiometricAuth({
      reauthenticate,
      navigation,
      toastRef,
      passwordDescription: strings('card.view_pin.password'),
      // The helper returns the arguments of navigate as a list, hence the spread.
      onSuccess: async () => navigate(...createViewPinBottomSheetNavigationDetails()),
    });
  // Pressing the row only opens the confirmation. The session ends when the owner confirms there.
  const signOut = () =>
    navigate(
      ...createModalConfirmationNavDetails({
        title: strings('card.sign_out.title'),
        description: strings('card.sign_out.description'),
        confirmLabel: strings('card.sign_out.confirm'),
        // The promise is dropped with void, so the confirmation does not wait for the logout to
        // finish.
        onConfirm: () => void EngineHolder.context.CardController.logout(),
      }),
    );

  // The two limit rows exclude each other: with supportsFundingLimits the first leads to the
  // spending limit, and without it the second leads to the account limit, provided the card is
  // usable. FreezeRow stands here without a condition because it decides for itself whether to
  // show.
  return (
    <>
      {offered?.supportsFundingLimits ? <LimitRow /> : null}
      {offered && !offered.supportsFundingLimits && isUsable ? <LimitRow target={CARD.ACCOUNT_LIMIT} /> : null}
      <FreezeRow />
      {offered?.supportsPinView && isUsable ? (
        <ManageCardListItem icon="Eye" title={strings('card.rows.view_pin')} onPress={showPin} testID={ids.PIN_ROW} />
      ) : null}
      {offered?.supportsPinSet && isUsable ? (
        <ManageCardListItem
          icon="Lock"
          title={strings(card.hasPin ? 'card.rows.change_pin' : 'card.rows.set_pin')}
          onPress={() => navigate(CARD.SET_PIN)}
          testID={ids.PIN_ROW}
        />
      ) : null}
      {isAuthenticated && providerId === CardProviderIds.Baanx && card?.type === CardType.VIRTUAL ? (
        <ManageCardListItem
          icon="Card"
          title={strings('card.rows.upgrade')}
          onPress={() => navigate(CARD.CHOOSE_YOUR_CARD)}
          testID={ids.ORDER_ROW}
        />
      ) : null}
      {offered?.supportsPushProvisioning ? <AddToWalletRow /> : null}
      {offered?.supportsCashback ? (
        <ManageCardListItem
          icon="Gift"
          title={strings('card.rows.cashback')}
          onPress={() => navigate(CARD.CASHBACK)}
          testID={ids.CASHBACK_ROW}
        />
      ) : null}
      {offered?.supportsCredit ? (
        <ManageCardListItem
          icon="Undo"
          title={strings('card.rows.credit')}
          onPress={() => navigate(CARD.CREDIT_REDEEM)}
          testID={ids.CREDIT_ROW}
        />
      ) : null}
      <ManageCardListItem
        icon="Document"
        title={strings('card.rows.legal')}
        onPress={() => navigate(...createLegalNavigationDetails())}
        testID={ids.TERMS_ROW}
      />
      <ManageCardListItem
        icon="Help"
        title={strings('card.rows.support')}
        onPress={() => openHelpLink(`mailto:${getCardSupportEmail(settings, location)}`)}
        testID={ids.SUPPORT_ROW}
      />
      {isAuthenticated ? (
        <ManageCardListItem
          icon="Export"
          title={strings('card.rows.sign_out')}
          onPress={signOut}
          testID={ids.SIGN_OUT_ROW}
        />
      ) : null}
    </>
  );
}

/**
 * Restricts the target to the two limit screens, so another route does not compile.
 */
type LimitRoute = typeof CARD.SPENDING_LIMIT | typeof CARD.ACCOUNT_LIMIT;

/**
 * Shows how much of the limit is left for the priority token and opens the screen that changes it.
 * Without a target it opens the spending limit.
 */
function LimitRow({ target = CARD.SPENDING_LIMIT }: { target?: LimitRoute }) {
  const { navigate } = useNavigation<NavigationReference>();
  const mask = useMask();
  // There may be no token yet. The row is still shown and can be pressed, only without a
  // description.
  const token = usePriorityToken();
  // The limit of the money account is shown in dollars, not in shares.
  const shareWorth = useMoneyShareWorth({ isNeeded: token?.isMoneyAccountEntry ?? false });
  // If the limit could not be read, there may still be one.
  const isUnread = token?.spendingCap === '';
  // A limited token shows its cap: with a share worth of 1.05 and a cap of 100 the amount is 105
  // in dollars, and without a share worth it is the quantity followed by the token's symbol. An
  // enabled token says there is no limit, unless its cap is the empty string. All other cases give
  // undefined and leave the description out. Only the amount passes through mask, as the words
  // around it reveal nothing.
  const left =
    token?.fundingStatus === FundingStatus.Limited
      ? strings('card.rows.limit_left', {
          amount: mask(
            shareWorth
              ? moneyFormatUsd(shareWorth.times(token.spendingCap))
              : `${formatTokenQuantity(token.spendingCap, locale)} ${token.symbol}`,
          ),
        })
      : token?.fundingStatus === FundingStatus.Enabled && !isUnread
        ? strings('card.rows.no_limit')
        : undefined;
  return (
    <ManageCardListItem
      icon="Speedometer"
      title={strings('card.rows.limit')}
      description={left}
      descriptionDirection="row"
      onPress={() => navigate(target)}
      testID={ids.LIMIT_ROW}
    />
  );
}
