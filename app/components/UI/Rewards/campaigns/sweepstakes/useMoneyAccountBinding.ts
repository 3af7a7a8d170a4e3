import type { Campaign } from '@nembra/rewards-controller';
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import { AppLogger } from '~/util/logger';
import { useRewardsToast } from '../../hooks/useRewardsToast';
import { getCampaignStatus } from '../campaignKinds';

/**
 * Enters a participant's money account in the draw. It can count for one subscription only, so another one may already
 * have it.
 */
export function useMoneyAccountBinding(campaign: Campaign, isParticipant: boolean): void {
  const address = useSelector(selectPrimaryMoneyAccount)?.address;
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const { showToast, RewardsToastOptions } = useRewardsToast();
  const wasTold = useRef(false);
  const { bindingConflictTitle: title, bindingConflictDescription: description } = campaign.details.localizedText ?? {};
  const isDue = isParticipant && getCampaignStatus(campaign) === 'active';

  useEffect(() => {
    if (!isDue || !address || !subscriptionId) return;
    let isCurrent = true;
    EngineHolder.context.RewardsController.registerMoneyAccountBinding(address, subscriptionId).then(
      (answer) => {
        if (answer !== 'conflict' || !title || !isCurrent || wasTold.current) return;
        wasTold.current = true;
        showToast(RewardsToastOptions.entriesClosed(title, description));
      },
      (error) => AppLogger.log('The money account could not be entered in the draw', error),
    );
    return () => {
      isCurrent = false;
    };
  }, [isDue, title, description, address, subscriptionId, showToast, RewardsToastOptions]);
}
