import { BottomSheet, BottomSheetHeader, type BottomSheetRef, useTailwind } from '@nembra/design-system';
import { type ReactNode, type RefObject, useContext, useRef } from 'react';
import { ScrollView } from 'react-native';
import { ConfirmationContext } from '../ConfirmationContext';

export type ConfirmationSheetProps = {
  ref?: RefObject<BottomSheetRef | null>;
  title: string;
  /** Replaces the bar with the title. */
  header?: ReactNode;
  onBack?: () => void;
  onClose?: () => void;
  /** False while the sheet must not be closed. */
  isInteractable?: boolean;
  /** False for content that scrolls itself, above a button that stays visible. */
  isScrollable?: boolean;
  children: ReactNode;
  testID?: string;
};

/** The sheet for content that is passed to `showSheet`. */
export function ConfirmationSheet({
  ref,
  title,
  header,
  onBack,
  onClose,
  isInteractable = true,
  isScrollable = true,
  children,
  testID,
}: ConfirmationSheetProps) {
  const tw = useTailwind();
  const ownRef = useRef<BottomSheetRef>(null);
  const sheet = ref ?? ownRef;
  const confirmation = useContext(ConfirmationContext);
  const closed = () => {
    confirmation?.showSheet(null);
    onClose?.();
  };
  return (
    <BottomSheet
      ref={sheet}
      onClose={closed}
      isInteractable={isInteractable}
      accessibilityLabel={title}
      testID={testID}
    >
      {header ?? (
        <BottomSheetHeader
          onBack={onBack}
          onClose={isInteractable ? () => sheet.current?.onCloseBottomSheet() : undefined}
        >
          {title}
        </BottomSheetHeader>
      )}
      {isScrollable ? (
        <ScrollView contentContainerStyle={tw('px-6')} keyboardShouldPersistTaps="handled">
          {children}
        </ScrollView>
      ) : (
        children
      )}
    </BottomSheet>
  );
}
