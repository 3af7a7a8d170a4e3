export const DEFAULT_VISIBILITY_THRESHOLD = 0.5;
export const DEFAULT_DWELL_MS = 500;

/** In the coordinates of the scrolled content. */
type SectionLayout = { top: number; height: number };

/**
 * The visible fraction of a section. A section taller than the screen counts as fully visible when it fills the screen.
 */
export function computeSectionVisibleRatio(
  top: number,
  height: number,
  viewportTop: number,
  viewportHeight: number,
): number {
  if (height <= 0 || viewportHeight <= 0) return 0;
  const overlap = Math.max(0, Math.min(top + height, viewportTop + viewportHeight) - Math.max(top, viewportTop));
  return Math.min(1, overlap / Math.min(height, viewportHeight));
}

export type SectionViewTracker = ReturnType<typeof createSectionViewTracker>;

/** Reports each section once that stays visible for a moment. */
export function createSectionViewTracker({
  onViewed,
  threshold = DEFAULT_VISIBILITY_THRESHOLD,
  dwellMs = DEFAULT_DWELL_MS,
}: {
  onViewed: (sectionId: string) => void;
  threshold?: number;
  dwellMs?: number;
}) {
  const layouts = new Map<string, SectionLayout>();
  const timers = new Map<string, ReturnType<typeof setTimeout>>();
  const reported = new Set<string>();
  let viewportHeight = 0;
  let scrollY = 0;

  const cancel = (sectionId: string) => {
    clearTimeout(timers.get(sectionId));
    timers.delete(sectionId);
  };
  const cancelAll = () => {
    for (const sectionId of [...timers.keys()]) cancel(sectionId);
  };
  const evaluate = () => {
    if (viewportHeight <= 0) return;
    for (const [sectionId, { top, height }] of layouts) {
      if (reported.has(sectionId)) continue;
      if (computeSectionVisibleRatio(top, height, scrollY, viewportHeight) < threshold) {
        cancel(sectionId);
      } else if (!timers.has(sectionId)) {
        const report = () => {
          timers.delete(sectionId);
          reported.add(sectionId);
          onViewed(sectionId);
        };
        timers.set(sectionId, setTimeout(report, dwellMs));
      }
    }
  };

  return {
    setViewportHeight(height: number) {
      viewportHeight = height;
      evaluate();
    },
    setLayout(sectionId: string, layout: SectionLayout) {
      layouts.set(sectionId, layout);
      evaluate();
    },
    setScrollY(offset: number) {
      scrollY = offset;
      evaluate();
    },
    /** Starts again: each section can be reported once more. */
    reset() {
      cancelAll();
      reported.clear();
      evaluate();
    },
    destroy: cancelAll,
  };
}
