/*
 * Draws a framed block for each Moxel insight that belongs to the approval request on screen. The
 * list comes from the store by request id, entries with nothing to show are dropped, and each
 * remaining one gets the Moxel's avatar and name above either its interface or a failure line.
 */
import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { MoxelInsight } from '@nembra/moxel-services';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { useCurrentApprovalRequest } from '~/screens/Confirmations';
import { selectMoxelInsights } from '~/selectors/moxels';
import type { RootState } from '~/store/types';
import { MoxelAvatar } from '../names/MoxelAvatar';
import { useMoxelName } from '../names/useMoxelName';
import { MoxelInsightsSelectorsIDs as ids } from '../testIds';
import { MoxelUIRenderer } from '../ui/MoxelUIRenderer';

/** Maximum height, however much a Moxel shows. */
const HEIGHT = 360;

/** Insights that Moxels add to a confirmation, each in its own frame. */
export function MoxelInsights() {
  const tw = useTailwind();
  const { approvalRequest } = useCurrentApprovalRequest();
  const insights = useSelector((state: RootState) => selectMoxelInsights(state, approvalRequest?.id));
  // An entry that is not loading and has neither interface nor error would give an empty frame.
  // Severity does not count here, whereas useMoxelInsightAlerts looks at nothing else.
  const shown = insights.filter(({ loading, interfaceId, error }) => loading || interfaceId || error);
  if (shown.length === 0) return null;
  return (
    <View style={tw('gap-4 pt-6')}>
      {shown.map((insight) => (
        <Insight key={insight.moxelId} {...insight} />
      ))}
    </View>
  );
}

/**
 * While an insight loads, error is unset and the renderer can get an undefined interfaceId. An
 * error changes the heading and leaves the renderer out.
 */
function Insight({ moxelId, interfaceId, error, severity }: MoxelInsight) {
  const tw = useTailwind();
  const name = useMoxelName(moxelId);
  return (
    <View
      testID={ids.INSIGHT}
      style={[
        tw('overflow-hidden rounded-xl border', severity === 'critical' ? 'border-error-default' : 'border-muted'),
        { maxHeight: HEIGHT },
      ]}
    >
      <View style={tw('flex-row items-center gap-2 border-b border-muted px-4 py-3')}>
        <MoxelAvatar moxelId={moxelId} size={24} />
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink">
          {strings(error ? 'moxels.insight_failed' : 'moxels.says', { name })}
        </Text>
      </View>
      {error ? null : <MoxelUIRenderer interfaceId={interfaceId} />}
    </View>
  );
}
