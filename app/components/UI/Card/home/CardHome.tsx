import { useSelector } from 'react-redux';
import { SwitchedOffScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import {
  selectCardFeatureFlag,
  selectHasCardholderAccounts,
  selectIsCardAuthenticated,
} from '~/selectors/cardController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { ReturnToWallet } from '../frame/ReturnToWallet';
import { CardWelcome } from '../signIn/CardWelcome';
import { CardHomeView } from './CardHomeView';
import { FreezeRow } from './FreezeRow';

/**
 * Shows the user's card. A signed-out cardholder sees what can be read on chain, and everyone else how to get a card.
 */
export function CardHome() {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isOffered = useSelector(selectCardFeatureFlag) !== undefined;
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const isCardholder = useSelector(selectHasCardholderAccounts);
  if (!mayAsk) {
    return (
      <SwitchedOffScreen
        title={strings('card.switched_off.title')}
        description={strings('card.switched_off.description')}
        switchOnLabel={strings('card.switched_off.switch_on')}
        testID="card-switched-off"
      >
        {/* Without outside services the card can still be charged, so its owner must be able to freeze it. */}
        <FreezeRow description={strings('card.switched_off.freeze')} />
      </SwitchedOffScreen>
    );
  }
  if (!isOffered) return <ReturnToWallet />;
  return isAuthenticated || isCardholder ? <CardHomeView /> : <CardWelcome />;
}
