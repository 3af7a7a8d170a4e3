/*
 * Offers one switch that freezes or unfreezes the card through the two mutations of useCardFreeze.
 * The card is read from the store, and the switch takes its position from card.status there, not
 * from a state of its own. While either mutation runs the switch is disabled, so a second change
 * cannot start before the first has ended.
 */
import { CardStatus } from '@nembra/card-controller';
import { Switch, ToastSeverity, toast } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectCardHomeData, selectIsCardAuthenticated } from '~/selectors/cardController';
import { useCardCapabilities } from '../hooks/useCardCapabilities';
import { getCardProviderErrorMessage } from '../signIn/getCardProviderErrorMessage';
import { CardHomeSelectors as ids } from '../testIds';
import { ManageCardListItem } from './ManageCardListItem';
import { useCardFreeze } from './useCardFreeze';

/** Freezes and unfreezes the card. Not shown if there is no card that can be frozen. */
export function FreezeRow({ description }: { description?: string }) {
  const card = useSelector(selectCardHomeData)?.card;
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const capabilities = useCardCapabilities();
  // Called before the early return, with an id that may be undefined, because React needs the same
  // hooks in the same order on each render.
  const { freeze, unfreeze } = useCardFreeze(card?.id);
  if (!isAuthenticated || !capabilities?.supportsFreeze || !card?.isFreezable) return null;
  const title = strings('card.rows.freeze');
  // The switch passes the position it should take: true runs freeze, false runs unfreeze.
  const change = (isWanted: boolean) =>
    (isWanted ? freeze : unfreeze).mutate(undefined, {
      // The same value picks the title, so the toast names the change that failed.
      onError: (error) =>
        toast({
          severity: ToastSeverity.Danger,
          title: strings(isWanted ? 'card.rows.freeze_failed' : 'card.rows.unfreeze_failed'),
          description: getCardProviderErrorMessage(error),
        }),
    });
  return (
    <ManageCardListItem
      icon="Snowflake"
      title={title}
      description={description}
      rightAccessory={
        <Switch
          isOn={card.status === CardStatus.FROZEN}
          isDisabled={freeze.isPending || unfreeze.isPending}
          onValueChange={change}
          accessibilityLabel={title}
          testID={ids.FREEZE_SWITCH}
        />
      }
    />
  );
}
