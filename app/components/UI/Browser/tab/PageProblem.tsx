import {
  AlarmProvider,
  Button,
  ButtonSize,
  Icon,
  IconColor,
  type IconName,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectIsOffline } from '~/selectors/connectivityController';
import { getHost } from '~/util/browser';
import { PhishingModalSelectorsIDs, WebviewErrorSelectorsIDs } from '../testIds';
import type { TabProblem } from './useBrowserTab';

type PageProblemProps = {
  problem: TabProblem;
  onRetry(): void;
  /** Undefined if there is no earlier page. */
  onGoBack?: () => void;
  onGoHome(): void;
  onContinue(): void;
  onTurnOnGateway(): void;
};

/** Replaces a page that cannot or must not be shown. */
export function PageProblem({ problem, ...actions }: PageProblemProps) {
  const tw = useTailwind();
  return (
    <ScrollView contentContainerStyle={tw('grow bg-default')} style={tw('flex-1 bg-default')}>
      {problem.kind === 'phishing' ? (
        <AlarmProvider>
          <PhishingWarning host={getHost(problem.url) ?? ''} {...actions} />
        </AlarmProvider>
      ) : (
        <PageFailure problem={problem as Failure} {...actions} />
      )}
    </ScrollView>
  );
}

type Actions = Omit<PageProblemProps, 'problem'>;

function PhishingWarning({ host, onGoBack, onGoHome, onContinue }: Actions & { host: string }) {
  const tw = useTailwind();
  return (
    <Notice
      iconName="Danger"
      iconColor={IconColor.ErrorDefault}
      title={strings('phishing.title')}
      titleTestID={PhishingModalSelectorsIDs.DETECTION_TITLE}
      description={strings('phishing.description', { host })}
    >
      <View style={tw('gap-3')}>
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          onPress={onGoBack ?? onGoHome}
          testID={PhishingModalSelectorsIDs.BACK_TO_SAFETY_BUTTON}
        >
          {strings('phishing.back_to_safety')}
        </Button>
        <Button size={ButtonSize.Lg} variant="tertiary" isFullWidth onPress={onContinue}>
          {strings('phishing.continue_anyway')}
        </Button>
      </View>
    </Notice>
  );
}

type Failure = TabProblem & { kind: Exclude<TabProblem['kind'], 'phishing'> };

function PageFailure({ problem, onRetry, onGoHome, onTurnOnGateway }: Actions & { problem: Failure }) {
  const tw = useTailwind();
  const isOffline = useSelector(selectIsOffline);
  const kind = problem.kind === 'failed' ? (problem.isUnknownName ? 'unknown' : 'dead') : problem.kind;
  const words = isOffline && kind !== 'ipfs' ? 'offline' : kind;
  const host = getHost(problem.url) ?? '';
  return (
    <Notice
      iconName={words === 'offline' ? 'Offline' : 'Warning'}
      iconColor={IconColor.IconAlternative}
      title={strings(`webview_error.${words}_title`, { host })}
      titleTestID={WebviewErrorSelectorsIDs.TITLE}
      description={strings(`webview_error.${words}_description`, { host })}
    >
      <View style={tw('gap-3')}>
        <Button size={ButtonSize.Lg} isFullWidth onPress={kind === 'ipfs' ? onTurnOnGateway : onRetry}>
          {strings(kind === 'ipfs' ? 'webview_error.ipfs_turn_on' : 'webview_error.try_again')}
        </Button>
        <Button
          size={ButtonSize.Lg}
          variant="secondary"
          isFullWidth
          onPress={onGoHome}
          testID={WebviewErrorSelectorsIDs.RETURN_BUTTON}
        >
          {strings('webview_error.return_home')}
        </Button>
      </View>
    </Notice>
  );
}

type NoticeProps = {
  iconName: IconName;
  iconColor: IconColor;
  title: string;
  titleTestID: string;
  description: string;
  children: React.ReactNode;
};

function Notice({ iconName, iconColor, title, titleTestID, description, children }: NoticeProps) {
  const tw = useTailwind();
  return (
    <View role="alert" style={tw('grow justify-between gap-8 bg-default px-6 pb-6 pt-16')}>
      <View style={tw('gap-4')}>
        <Icon name={iconName} size={IconSize.Xl} color={iconColor} />
        <Text variant={TextVariant.PageHeading} accessibilityRole="header" testID={titleTestID}>
          {title}
        </Text>
        <Text color={TextColor.TextAlternative} testID={WebviewErrorSelectorsIDs.MESSAGE}>
          {description}
        </Text>
      </View>
      {children}
    </View>
  );
}
