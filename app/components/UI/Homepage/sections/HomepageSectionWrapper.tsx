import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import { useHomepageSectionViewedEvent } from './useHomepageSectionViewedEvent';

export type SectionRefreshHandle = { refresh(): Promise<void> };

/** What the home hands to each of its sections, which hands it on to its wrapper. */
export type HomepageSectionProps = {
  ref?: Ref<SectionRefreshHandle>;
  sectionIndex: number;
  totalSectionsLoaded: number;
};

export type HomepageSectionWrapperProps = HomepageSectionProps &
  Partial<SectionRefreshHandle> & {
    enabled: boolean;
    /** Whether seeing it is reported. */
    viewed: boolean;
    isLoading: boolean;
    isEmpty: boolean;
    itemCount: number;
    analyticsName: string;
    children: ReactNode;
  };

const refreshNothing = async () => {};

/** Shows, refreshes and measures one section. One that shows nothing is refreshed too: it may then have something. */
export function HomepageSectionWrapper({
  ref,
  enabled,
  viewed,
  refresh = refreshNothing,
  analyticsName,
  children,
  ...section
}: HomepageSectionWrapperProps) {
  const view = useRef<View>(null);
  const { onLayout } = useHomepageSectionViewedEvent({
    ...section,
    sectionRef: viewed ? view : null,
    sectionName: analyticsName,
  });
  useImperativeHandle(ref, () => ({ refresh }), [refresh]);

  return enabled ? (
    <View ref={view} collapsable={false} onLayout={onLayout}>
      {children}
    </View>
  ) : null;
}
