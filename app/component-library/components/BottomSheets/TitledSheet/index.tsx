import {
  BottomSheet,
  BottomSheetHeader,
  type BottomSheetProps,
  type BottomSheetRef,
  type HeaderStandardProps,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { type ReactNode, useImperativeHandle, useRef } from 'react';
import { useWindowDimensions, View } from 'react-native';
// With React Native's `ScrollView`, dragging would move the sheet instead of the content.
import { ScrollView } from 'react-native-gesture-handler';
import { useGoBackOnTop } from '../useGoBackOnTop';

export type TitledSheetProps = BottomSheetProps &
  Pick<HeaderStandardProps, 'onBack' | 'backButtonProps' | 'closeButtonProps' | 'titleProps'> & {
    title: string;
    /** Content that does not scroll, such as a search field. */
    top?: ReactNode;
    /** The buttons below the content. */
    footer?: ReactNode;
    /** Keeps the same height, for content that changes with a search or a selection. */
    isTall?: boolean;
    scrollTestID?: string;
  };

/** A sheet with a title, a close button, scrolling content and buttons below. */
export function TitledSheet({
  ref,
  title,
  top,
  footer,
  isTall,
  children,
  onBack,
  backButtonProps,
  closeButtonProps,
  titleProps,
  scrollTestID,
  goBack,
  ...props
}: TitledSheetProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const { height } = useWindowDimensions();
  const sheet = useRef<BottomSheetRef>(null);
  useImperativeHandle(ref, () => ({
    onOpenBottomSheet: (callback) => sheet.current?.onOpenBottomSheet(callback),
    onCloseBottomSheet: (callback) => sheet.current?.onCloseBottomSheet(callback),
  }));
  const close = props.isInteractable === false ? undefined : () => sheet.current?.onCloseBottomSheet();

  return (
    <BottomSheet {...props} ref={sheet} goBack={useGoBackOnTop(goBack)} accessibilityLabel={title}>
      <View style={[tw('shrink'), isTall && { height: height * 0.8 }]}>
        <BottomSheetHeader
          onClose={close}
          {...{ onBack, backButtonProps, closeButtonProps }}
          titleProps={{ numberOfLines: isEnlarged ? 6 : 3, ...titleProps }}
        >
          {title}
        </BottomSheetHeader>
        {top ? <View style={tw('px-6 pb-2')}>{top}</View> : null}
        <ScrollView testID={scrollTestID} contentContainerStyle={tw('px-6 py-1')} keyboardShouldPersistTaps="handled">
          {children}
        </ScrollView>
        {footer ? <View style={tw('gap-3 px-6 pt-4')}>{footer}</View> : null}
      </View>
    </BottomSheet>
  );
}
