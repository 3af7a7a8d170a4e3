import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import { useHomepageSectionViewedEvent } from './useHomepageSectionViewedEvent';

export type SectionRefreshHandle = { refresh(): Promise<void> };

/** Props that the home gives to each section, which passes them on to its wrapper. */
export type HomepageSectionProps = {
  ref?: Ref<SectionRefreshHandle>;
  sectionIndex: number;
  totalSectionsLoaded: number;
};

export type HomepageSectionWrapperProps = HomepageSectionProps &
  Partial<SectionRefreshHandle> & {
    enabled: boolean;
    /** Whether to report to analytics that the section was seen. */
    viewed: boolean;
    isLoading: boolean;
    isEmpty: boolean;
    itemCount: number;
    analyticsName: string;
    children: ReactNode;
  };

const refreshNothing = async () => {};

/** Shows, refreshes and tracks one section. An empty section is refreshed too, because it may get content. */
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
