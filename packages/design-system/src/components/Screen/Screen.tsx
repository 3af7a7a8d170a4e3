import type { ReactElement, ReactNode, Ref } from 'react';
import { KeyboardAvoidingView, type RefreshControlProps, ScrollView, type ScrollViewProps, View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { layout } from '../../tokens/layout';
import { HeaderStandard, type HeaderStandardProps } from '../Header/HeaderStandard';
import { BAR_HEIGHT, barTop } from '../Header/topBar';
import { useInsets } from '../useInsets';

export type ScreenProps = Pick<HeaderStandardProps, 'onBack' | 'backButtonProps' | 'onClose' | 'closeButtonProps'> & {
  children?: ReactNode;
  /** Shown in the bar. A screen's question or main amount belongs in its content. */
  title?: ReactNode;
  /** Shown in the bar before the title, such as the account's picture. */
  headerStartAccessory?: ReactNode;
  headerEndAccessory?: ReactNode;
  /** Replaces the whole bar. */
  header?: ReactNode;
  footer?: ReactNode;
  /** False when the content is a list that scrolls by itself. */
  isScrollable?: boolean;
  /** False when the content reaches from edge to edge. */
  hasGutter?: boolean;
  refreshControl?: ReactElement<RefreshControlProps>;
  scrollRef?: Ref<ScrollView>;
  /** Lets the caller follow the scroll position. */
  scrollProps?: Pick<ScrollViewProps, 'onContentSizeChange' | 'onLayout' | 'onScroll' | 'scrollEventThrottle'>;
  scrollTestID?: string;
  testID?: string;
};

/** The layout of a screen: the bar, the content and the buttons at the bottom. */
export function Screen({
  children,
  title,
  headerStartAccessory,
  headerEndAccessory,
  header,
  footer,
  isScrollable = true,
  hasGutter = true,
  refreshControl,
  scrollRef,
  scrollProps,
  scrollTestID,
  testID,
  ...bar
}: ScreenProps) {
  const tw = useTailwind();
  const { top, bottom } = useInsets();
  const aboveContent = Math.max(8, layout.axis - barTop(top) - BAR_HEIGHT);
  const content = { paddingTop: aboveContent, paddingHorizontal: hasGutter ? layout.gutter : 0 };
  const footRoom = Math.max(bottom + 16, 32);

  return (
    <KeyboardAvoidingView behavior="padding" testID={testID} style={tw('flex-1 bg-default')}>
      <View style={{ paddingTop: barTop(top), minHeight: barTop(top) + BAR_HEIGHT }}>
        {header ?? (
          <HeaderStandard
            {...bar}
            title={title}
            startAccessory={headerStartAccessory}
            endAccessory={headerEndAccessory}
          />
        )}
      </View>
      {isScrollable ? (
        <ScrollView
          {...scrollProps}
          ref={scrollRef}
          testID={scrollTestID}
          style={tw('flex-1')}
          contentContainerStyle={[content, { flexGrow: 1, paddingBottom: footer ? 16 : footRoom }]}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          refreshControl={refreshControl}
        >
          {children}
        </ScrollView>
      ) : (
        <View style={[tw('flex-1'), content]}>{children}</View>
      )}
      {footer ? <View style={[tw('gap-3 px-6 pt-4'), { paddingBottom: footRoom }]}>{footer}</View> : null}
    </KeyboardAvoidingView>
  );
}
