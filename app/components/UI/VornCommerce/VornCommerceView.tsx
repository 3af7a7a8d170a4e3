import { SectionDivider, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { CollapsibleSection } from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { OrderPanel } from './OrderPanel';
import { PointsSection } from './PointsSection';
import { PositionsSection } from './PositionsSection';
import { LoadFailure } from './pieces';
import { RedemptionPanel } from './RedemptionPanel';
import { ReviewSection } from './ReviewSection';
import { EcosystemSelectorsIDs } from './testIds';
import type { CommerceProps } from './types';
import { UntilLoaded } from './UntilLoaded';

/** The order form first, then positions, points and the redemption to USDT. */
export function VornCommerceView(props: CommerceProps) {
  const tw = useTailwind();
  const { redemption, redemptionLockedAmount } = props.workflows;
  return (
    <View style={tw('gap-6')}>
      <LoadFailure {...props} />
      <UntilLoaded {...props}>
        <OrderPanel {...props} />
      </UntilLoaded>
      <View>
        <SectionDivider />
        <ReviewSection {...props} />
        <PositionsSection {...props} />
        <PointsSection {...props} />
        <CollapsibleSection
          // The new key expands the section when a redemption is open, so that the user sees it.
          key={String(redemption !== undefined || redemptionLockedAmount !== undefined)}
          label={strings('ecosystem.redeem.title')}
          isInitiallyExpanded={redemption !== undefined || redemptionLockedAmount !== undefined}
          testID={EcosystemSelectorsIDs.REDEEM}
        >
          <UntilLoaded {...props}>
            <RedemptionPanel {...props} />
          </UntilLoaded>
        </CollapsibleSection>
      </View>
    </View>
  );
}
