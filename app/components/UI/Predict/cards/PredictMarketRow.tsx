import { ListItem } from '@nembra/design-system';
import { getPredictMidPrice, type PredictMarketRecord } from '@nembra/predict-controller';
import { formatPercent } from '@nembra/primitives';
import { memo } from 'react';
import type { PredictEntryPoint } from '../entry/entryPoint';
import { usePredictNavigation } from '../frame/usePredictNavigation';
import { formatTraded } from '../parts/formatTraded';
import { PredictPicture } from '../parts/PredictPicture';

type Props = { market: PredictMarketRecord; entryPoint?: PredictEntryPoint; onCardPress?: () => void };

/** A market in the search results. Its chance is as old as the list. */
export const PredictMarketRow = memo(function PredictMarketRow({ market, entryPoint, onCardPress }: Props) {
  const { navigateToMarketDetails } = usePredictNavigation();
  const { id: marketId, title, image, outcomes, volume } = market;
  const token = outcomes.length === 1 ? outcomes[0]?.tokens[0] : undefined;
  const chance = getPredictMidPrice(token);
  const open = () => {
    onCardPress?.();
    navigateToMarketDetails({ marketId, entryPoint, title, image }, { throughRoot: true });
  };
  return (
    <ListItem
      avatar={<PredictPicture image={image} />}
      title={title}
      titleProps={{ numberOfLines: 2 }}
      description={formatTraded(volume)}
      value={chance === undefined ? undefined : formatPercent(Math.round(chance * 100))}
      subvalue={chance === undefined ? undefined : token?.title}
      onPress={open}
      testID={`predict-market-row-${marketId}`}
    />
  );
});
