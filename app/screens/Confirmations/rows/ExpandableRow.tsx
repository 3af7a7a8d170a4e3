import { Touchable } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { useConfirmationContext } from '../ConfirmationContext';
import { ConfirmationSheet } from '../sheets/ConfirmationSheet';

export type ExpandableRowProps = {
  collapsedContent: ReactNode;
  expandedContent: ReactNode;
  expandedContentTitle: string;
  testID?: string;
};

export function ExpandableRow({ collapsedContent, expandedContent, expandedContentTitle, testID }: ExpandableRowProps) {
  const { showSheet } = useConfirmationContext();
  const expand = () => showSheet(<ConfirmationSheet title={expandedContentTitle}>{expandedContent}</ConfirmationSheet>);
  return (
    <Touchable accessibilityRole="button" onPress={expand} testID={testID}>
      {collapsedContent}
    </Touchable>
  );
}
