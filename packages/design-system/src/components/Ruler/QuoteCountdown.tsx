import { type ReactNode, useEffect, useReducer } from 'react';
import { View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { Text } from '../Text/Text';
import { TextColor, TextVariant } from '../Text/types';
import { ProgressRuler } from './ProgressRuler';

export type QuoteCountdownProps = {
  /** In milliseconds since 1970. */
  expiresAt: number;
  /** The full life of a new quote. */
  lifeMs: number;
  /** Formats the remaining time, such as "New quote in 0:21". */
  describe(left: { seconds: number; clock: string }): string;
  /**
   * The quote's details, such as its rate. They are shown above the ruler, beside the time. Without them, the time is
   * below the ruler.
   */
  children?: ReactNode;
  testID?: string;
};

/** Shows the time until a quote expires. It does not check the quote: the code that uses the quote does. */
export function QuoteCountdown({ expiresAt, lifeMs, describe, children, testID }: QuoteCountdownProps) {
  const tw = useTailwind();
  const seconds = useSecondsLeft(expiresAt, lifeMs);
  const clock = `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
  const ruler = <ProgressRuler progress={(seconds * 1000) / lifeMs} fields={6} ticksPerField={10} isDecoration />;
  // A live region would be read out every second.
  const timer = (
    <Text role="timer" variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
      {describe({ seconds, clock })}
    </Text>
  );
  return (
    <View testID={testID} style={tw('gap-2')}>
      {children ? (
        <View style={tw('flex-row flex-wrap items-center justify-between gap-x-4')}>
          <View style={tw('shrink')}>{children}</View>
          {timer}
        </View>
      ) : null}
      {ruler}
      {children ? null : timer}
    </View>
  );
}

/**
 * Read from the clock each time, since timers pause while the app is in the background. Setting the clock back does
 * not prolong the quote.
 */
function useSecondsLeft(expiresAt: number, lifeMs: number): number {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const leftMs = Math.max(0, Math.min(lifeMs, expiresAt - Date.now())) || 0;
  useEffect(() => {
    if (leftMs === 0) return;
    const timer = setTimeout(redraw, leftMs % 1000 || 1000);
    return () => clearTimeout(timer);
  });
  return Math.ceil(leftMs / 1000);
}
