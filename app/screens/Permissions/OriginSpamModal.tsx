import {
  BottomSheet,
  type BottomSheetRef,
  Button,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { useDispatch } from 'react-redux';
import { blockOrigin, resetOriginSpamState } from '~/actions/originThrottling';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { useSite } from './useSite';

/** Offers to block a site that repeats requests after the user has rejected them. */
export function OriginSpamModal() {
  const { origin } = useParams<RouteParams[typeof RouteNames.MODAL.ORIGIN_SPAM_MODAL]>();
  const dispatch = useDispatch();
  const closeScreen = useCloseScreen();
  const sheet = useRef<BottomSheetRef>(null);
  const [isBlocked, setIsBlocked] = useState(false);
  const close = () => sheet.current?.onCloseBottomSheet();
  return (
    <BottomSheet
      isScrollable
      ref={sheet}
      accessibilityLabel={strings('spam_filter.title')}
      onClose={() => {
        if (!isBlocked) dispatch(resetOriginSpamState(origin));
        closeScreen();
      }}
    >
      {isBlocked ? (
        <SiteBlockedContent onCloseModal={close} />
      ) : (
        <MultipleRequestContent
          origin={origin}
          onCloseModal={close}
          setBlockOrigin={(isNowBlocked) => {
            // The minute since the last refusal may be over by now.
            dispatch(blockOrigin(origin));
            setIsBlocked(isNowBlocked);
          }}
        />
      )}
    </BottomSheet>
  );
}

type MultipleRequestContentProps = {
  origin: string;
  onCloseModal: () => void;
  setBlockOrigin: (isBlocked: true) => void;
};

function MultipleRequestContent({ origin, onCloseModal, setBlockOrigin }: MultipleRequestContentProps) {
  const { name: site } = useSite(origin);
  return (
    <Content
      icon={<Icon name="Warning" size={IconSize.Xl} color={IconColor.WarningDefault} />}
      title={strings('spam_filter.title')}
      description={strings('spam_filter.description', { site })}
    >
      <Button size="lg" isFullWidth onPress={() => setBlockOrigin(true)}>
        {strings('spam_filter.block')}
      </Button>
      <Button size="lg" variant="secondary" isFullWidth onPress={onCloseModal}>
        {strings('spam_filter.go_on')}
      </Button>
    </Content>
  );
}

function SiteBlockedContent({ onCloseModal }: { onCloseModal: () => void }) {
  return (
    <Content
      icon={<Icon name="Confirmation" size={IconSize.Xl} color={IconColor.SuccessDefault} />}
      title={strings('spam_filter.site_blocked_title')}
      description={strings('spam_filter.site_blocked_description')}
    >
      <Button size="lg" isFullWidth onPress={onCloseModal}>
        {strings('spam_filter.got_it')}
      </Button>
    </Content>
  );
}

type ContentProps = { icon: ReactNode; title: string; description: string; children: ReactNode };

function Content({ icon, title, description, children }: ContentProps) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-3 px-6 pt-4')}>
      {icon}
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header">
        {title}
      </Text>
      <Text color={TextColor.TextAlternative}>{description}</Text>
      <View style={tw('gap-3 pt-3')}>{children}</View>
    </View>
  );
}
