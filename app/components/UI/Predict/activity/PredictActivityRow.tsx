/*
 * Draws one prediction action as a row of the activity list. The shared row gets the item
 * unchanged, while the picture, the subtitle and the record sent to the detail screen on a press
 * come from the item's raw data.
 */
import type { PredictActivityRecord } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { ActivityListItemRow, type ActivityRowProps } from '~/components/UI/Activity';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { PredictPicture } from '../parts/PredictPicture';
import { toTransactionRow } from '../positions/history';

const { PREDICT } = RouteNames;

/** A bet, a sale or a claim in the activity list. */
export function PredictActivityRow({ item, index }: ActivityRowProps) {
  const { navigate } = useNavigation<NavigationReference>();
  // The cast is unchecked: raw must hold the record under data, as mapPredictActivity builds it.
  // For a merged claim, its entry amount is already the total.
  const activity = (item.raw as { data: PredictActivityRecord }).data;
  const { icon, outcome, title } = activity;
  const open = useCallback(
    () =>
      navigate(PREDICT.MODALS.ROOT, {
        screen: PREDICT.ACTIVITY_DETAIL,
        params: { activity: toTransactionRow(activity) },
      }),
    [activity, navigate],
  );
  // Without an outcome the subtitle is the title alone, with no separator.
  return (
    <ActivityListItemRow
      item={item}
      index={index}
      onPress={open}
      avatar={<PredictPicture image={icon} />}
      content={{ subtitle: [outcome, title].filter(Boolean).join(' · ') }}
    />
  );
}
