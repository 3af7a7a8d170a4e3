/*
 * Draws the two buttons at the foot of a learn-more sheet; a press only runs the given callback,
 * so closing the sheet is up to the caller.
 */
import { Button, ButtonRow } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

export function LearnMoreModalFooter({ onLearnMore, onClose }: { onLearnMore: () => void; onClose: () => void }) {
  return (
    <ButtonRow>
      <Button isFullWidth variant="secondary" onPress={onLearnMore} testID="learn-more-button">
        {strings('stake.learn_more')}
      </Button>
      <Button isFullWidth onPress={onClose} testID="learn-more-close-button">
        {strings('stake.got_it')}
      </Button>
    </ButtonRow>
  );
}
