/*
 * Composes the programme page: `VornPage` supplies the context, and the announcement watch and the
 * content render inside it. `useVornWorkflows` runs first because `useMovedBalances` takes its
 * result; both results then go down to `VornCommerceView`, so the total at the top and the view
 * below work from the same data.
 */
import { Figure, Text, TextColor, useTailwind } from '@nembra/design-system';
import { getVornPositionAvailable } from '@nembra/vorn-protocol';
import { View } from 'react-native';
import { VornAnnouncementWatch } from '~/components/UI/VornAnnouncements';
import { useVornFiat, VornPage, type VornPageContext } from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { getVornWorth } from './getVornWorth';
import { writeAmount } from './pieces';
import { UNKNOWN_AMOUNT } from './previews';
import { EcosystemSelectorsIDs } from './testIds';
import { useMaskHeld } from './useMaskHeld';
import { useMovedBalances } from './useMovedBalances';
import { useVornWorkflows } from './useVornWorkflows';
import { VornCommerceView } from './VornCommerceView';

/** The programme's own page: what the wallet holds of it, and all that can be done with it. */
export function EcosystemPage() {
  return (
    <VornPage testID={EcosystemSelectorsIDs.SCREEN}>
      {(context) => (
        <>
          <VornAnnouncementWatch />
          <Ecosystem {...context} />
        </>
      )}
    </VornPage>
  );
}

function Ecosystem(context: VornPageContext) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  const maskHeld = useMaskHeld();
  const { config } = context;
  const workflows = useVornWorkflows(context);
  const balances = useMovedBalances(context, workflows);
  const { positions } = workflows;

  // Balances are looked up by the token in lower case, so the case used in `config` does not
  // matter.
  const inWallet = balances?.[config.vornToken.toLowerCase()];
  // Starts from `0n`, so an empty list of positions counts as zero, while missing positions stay
  // undefined.
  const inPositions = positions?.reduce((sum, position) => sum + getVornPositionAvailable(position), 0n);
  // One missing part makes the total unknown rather than too low. With 5n in the wallet and 3n
  // available in positions it is 8n raw units.
  const held = inWallet === undefined || inPositions === undefined ? undefined : inWallet + inPositions;
  const worth = held === undefined ? undefined : toFiat(getVornWorth(held, config));
  return (
    <View style={tw('gap-8')}>
      <View>
        <Figure
          amount={held === undefined ? UNKNOWN_AMOUNT : maskHeld(writeAmount(held, config.vornDecimals))}
          unit="VORN"
          testID={EcosystemSelectorsIDs.HELD}
        />
        <Text color={TextColor.TextAlternative}>
          {worth ? strings('ecosystem.held', { worth: maskHeld(worth) }) : strings('ecosystem.held_unknown')}
        </Text>
      </View>
      <VornCommerceView {...context} workflows={workflows} balances={balances} />
    </View>
  );
}
