import {
  AnimationDuration,
  Button,
  FontWeight,
  Icon,
  Spinner,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useTheme,
} from '@nembra/design-system';
import { WebSocketConnectionState } from '@nembra/perps-controller';
import { useEffect, useMemo, useRef } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  FadeInUp,
  FadeOutUp,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { strings } from '~/locales/i18n';
import { useWebSocketHealthToastContext } from '../providers/WebSocketHealthToast';

const DISMISS_DISTANCE = 80;
const LEAVE_MS = 300;
const SPRING = { stiffness: 65, damping: 11 };
const TEXTS = {
  [WebSocketConnectionState.Disconnected]: ['perps.connection.lost', 'perps.connection.lost_text'],
  [WebSocketConnectionState.Connecting]: ['perps.connection.connecting', 'perps.connection.lost_text'],
  [WebSocketConnectionState.Connected]: ['perps.connection.restored', 'perps.connection.restored_text'],
} as const;

/** Reports that the connection to the exchange is lost and that prices are outdated. Can be swiped away. */
export function PerpsWebSocketHealthToast() {
  const { isVisible } = useWebSocketHealthToastContext();
  return isVisible ? <HealthToast /> : null;
}

function HealthToast() {
  const tw = useTailwind();
  const theme = useTheme();
  const { width } = useWindowDimensions();
  const { connectionState, hide, retry } = useWebSocketHealthToastContext();
  const offset = useSharedValue(0);
  const state = useRef(connectionState);
  useEffect(() => {
    state.current = connectionState;
  }, [connectionState]);

  const gesture = useMemo(() => {
    // After a reconnection the toast reports it and closes by itself.
    const dismiss = () => {
      if (state.current !== WebSocketConnectionState.Connected) hide({ userDismissed: true });
    };
    return Gesture.Pan()
      .activeOffsetX([-8, 8])
      .onUpdate(({ translationX }) => {
        offset.value = translationX;
      })
      .onEnd(({ translationX }) => {
        if (Math.abs(translationX) < DISMISS_DISTANCE) {
          offset.value = withSpring(0, SPRING);
          return;
        }
        offset.value = withTiming(translationX > 0 ? width : -width, { duration: LEAVE_MS }, (hasFinished) => {
          if (hasFinished) scheduleOnRN(dismiss);
        });
      });
  }, [offset, width, hide]);
  const moved = useAnimatedStyle(() => ({ transform: [{ translateX: offset.value }] }), []);

  const [title, description] = TEXTS[connectionState];
  const isLight = theme.themeAppearance === 'light';
  return (
    <Animated.View
      entering={FadeInUp.duration(AnimationDuration.Regularly)}
      exiting={FadeOutUp.duration(AnimationDuration.Regularly)}
      style={PLACE}
      pointerEvents="box-none"
    >
      <GestureDetector gesture={gesture}>
        <Animated.View
          accessibilityRole="alert"
          style={[
            tw(
              'flex-row items-center gap-3 rounded-2xl border border-muted p-3',
              isLight ? 'bg-default' : 'bg-section',
            ),
            isLight && theme.shadows.size.md,
            moved,
          ]}
          testID="perps-websocket-health-toast"
        >
          <View style={tw('h-8 w-8 items-center justify-center')}>
            {connectionState === WebSocketConnectionState.Connected ? (
              <Icon name="Confirmation" color="success-default" />
            ) : connectionState === WebSocketConnectionState.Connecting ? (
              <Spinner />
            ) : (
              <Icon name="Offline" color="warning-default" />
            )}
          </View>
          <View style={tw('min-w-0 flex-1 gap-0.5')}>
            <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
              {strings(title)}
            </Text>
            <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
              {strings(description)}
            </Text>
          </View>
          {connectionState === WebSocketConnectionState.Disconnected ? (
            <Button variant="secondary" size="sm" onPress={retry} testID="perps-websocket-health-toast-retry">
              {strings('perps.connection.retry')}
            </Button>
          ) : null}
        </Animated.View>
      </GestureDetector>
    </Animated.View>
  );
}

const PLACE = { position: 'absolute', top: 74, left: 12, right: 12, zIndex: 9999 } as const;
