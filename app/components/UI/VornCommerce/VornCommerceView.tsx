import { BannerAlert, BannerAlertSeverity, SectionDivider, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { CollapsibleSection } from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { describeWorkflowError } from './describeWorkflowError';
import { OrderPanel } from './OrderPanel';
import { PointsSection } from './PointsSection';
import { PositionsSection } from './PositionsSection';
import { RedemptionPanel } from './RedemptionPanel';
import { ReviewSection } from './ReviewSection';
import { EcosystemSelectorsIDs } from './testIds';
import type { CommerceProps } from './types';

/** Buying first, then what has come of it: positions, points and the way back to USDT. */
export function VornCommerceView(props: CommerceProps) {
  const tw = useTailwind();
  const { workflows, isConnected } = props;
  const { error, errorSource, redemption, redemptionLockedAmount } = workflows;
  return (
    <View style={tw('gap-6')}>
      {error && errorSource === 'load' && isConnected ? (
        <BannerAlert
          severity={BannerAlertSeverity.Warning}
          description={describeWorkflowError(error)}
          actionButtonLabel={strings('vorn.try_again')}
          actionButtonOnPress={workflows.refresh}
          actionButtonProps={{ isLoading: workflows.isRefreshing || workflows.isLoading }}
        />
      ) : null}
      <OrderPanel {...props} />
      <View>
        <SectionDivider />
        <ReviewSection {...props} />
        <PositionsSection {...props} />
        <PointsSection {...props} />
        <CollapsibleSection
          // Opened once something is under way there, so that nobody has to look for it.
          key={String(redemption !== undefined || redemptionLockedAmount !== undefined)}
          label={strings('ecosystem.redeem.title')}
          isInitiallyExpanded={redemption !== undefined || redemptionLockedAmount !== undefined}
          testID={EcosystemSelectorsIDs.REDEEM}
        >
          <RedemptionPanel {...props} />
        </CollapsibleSection>
      </View>
    </View>
  );
}
