/*
 * Stacks the sections of a tab and closes the space of those that have nothing to show. Each
 * section gets a context function, through which it reports whether it is empty; the list collects
 * the keys of the empty ones and derives visibility, dividers and the fallback from them. Empty
 * sections stay mounted, so they can report content later and reappear.
 */
import { SectionDivider, useTailwind } from '@nembra/design-system';
import { createContext, type ReactNode, useCallback, useContext, useLayoutEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { SectionErrorBoundary } from '~/util/errorBoundary';

export type ExploreSection = {
  /** Unique within its list. */
  key: string;
  content: ReactNode;
  /** Its rows have their own padding. */
  isVerticalList?: boolean;
};

/**
 * The default does nothing, so a section also works outside a list.
 */
const TellEmptyContext = createContext<(isEmpty: boolean) => void>(() => {});

/** Call it in a section with nothing to show: the list then removes its space and divider. */
export function useIsEmptySection(isEmpty: boolean): void {
  const tell = useContext(TellEmptyContext);
  // A layout effect reports before the screen is painted, so an empty section doesn't flash its
  // padding and divider.
  useLayoutEffect(() => {
    tell(isEmpty);
    // Clears the mark when the section unmounts, so its key isn't left among the empty ones.
    return () => tell(false);
  }, [tell, isEmpty]);
}

/** The sections of a tab from top to bottom. A section that fails leaves the others visible. */
export function ExploreSectionList({
  sections,
  includeDividers = true,
  fallback,
}: {
  sections: readonly ExploreSection[];
  includeDividers?: boolean;
  /** Shown while all sections are empty. */
  fallback?: ReactNode;
}) {
  const [empty, setEmpty] = useState<ReadonlySet<string>>(new Set());
  const tellEmpty = useCallback((key: string, isEmpty: boolean) => {
    setEmpty((known) => {
      // Returning the same set lets React skip the update when nothing changed.
      if (known.has(key) === isEmpty) return known;
      const others = [...known].filter((other) => other !== key);
      return new Set(isEmpty ? [...others, key] : others);
    });
  }, []);
  // The first visible section has no divider above it. With sections a, b and c and a empty, this
  // is b, so only c gets a divider. It is undefined when all are empty or the list has none.
  const first = sections.find(({ key }) => !empty.has(key))?.key;
  const places = sections.map(({ key, content, isVerticalList }, index) => (
    <Place
      key={key}
      name={key}
      tellEmpty={tellEmpty}
      isHidden={empty.has(key)}
      hasDivider={includeDividers && key !== first}
      hasGap={index < sections.length - 1 && !isVerticalList}
    >
      {content}
    </Place>
  ));
  return (
    <>
      {places}
      {first === undefined ? fallback : null}
    </>
  );
}

type PlaceProps = {
  name: string;
  tellEmpty: (key: string, isEmpty: boolean) => void;
  isHidden: boolean;
  hasDivider: boolean;
  hasGap: boolean;
  children: ReactNode;
};

function Place({ name, tellEmpty, isHidden, hasDivider, hasGap, children }: PlaceProps) {
  const tw = useTailwind();
  // The function must stay the same between renders, since the reporting effect depends on it. A
  // new one each time would make an empty section clear and set its mark again and again.
  const tell = useMemo(() => (isEmpty: boolean) => tellEmpty(name, isEmpty), [tellEmpty, name]);
  // `display: 'none'` removes the section from the layout but keeps it mounted. The error boundary
  // sits inside each place, so a failure is contained in one section.
  return (
    <View style={isHidden && { display: 'none' }}>
      {hasDivider && !isHidden ? <SectionDivider testID="explore-section-divider" /> : null}
      <View testID={`explore-section-${name}`} style={tw('py-3', hasGap && 'pb-5')}>
        <TellEmptyContext.Provider value={tell}>
          <SectionErrorBoundary label={name}>{children}</SectionErrorBoundary>
        </TellEmptyContext.Provider>
      </View>
    </View>
  );
}
