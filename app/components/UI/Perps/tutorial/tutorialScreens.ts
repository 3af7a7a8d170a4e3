import { strings } from '~/locales/i18n';

export const Artboard = {
  SHORT_LONG: 'shortLong',
  LEVERAGE: 'leverage',
  LIQUIDATION: 'liquidation',
  CLOSE: 'close',
  READY: 'ready',
} as const;
export type Artboard = (typeof Artboard)[keyof typeof Artboard];

export type TutorialScreen = {
  id: string;
  title: string;
  description: string;
  subtitle?: string;
  /** Absent for the first page, which has its own picture. */
  artboard?: Artboard;
};

/** The pages of the tutorial in order. */
export function getTutorialScreens(hasClosingScreen: boolean): TutorialScreen[] {
  const screens: TutorialScreen[] = [
    {
      id: 'what_are_perps',
      title: strings('perps.tutorial.what_are_perps.title'),
      description: strings('perps.tutorial.what_are_perps.description'),
      subtitle: strings('perps.tutorial.what_are_perps.subtitle'),
    },
    {
      id: 'go_long_or_short',
      title: strings('perps.tutorial.go_long_or_short.title'),
      description: strings('perps.tutorial.go_long_or_short.description'),
      subtitle: strings('perps.tutorial.go_long_or_short.subtitle'),
      artboard: Artboard.SHORT_LONG,
    },
    {
      id: 'choose_leverage',
      title: strings('perps.tutorial.choose_leverage.title'),
      description: strings('perps.tutorial.choose_leverage.description'),
      artboard: Artboard.LEVERAGE,
    },
    {
      id: 'watch_liquidation',
      title: strings('perps.tutorial.watch_liquidation.title'),
      description: strings('perps.tutorial.watch_liquidation.description'),
      artboard: Artboard.LIQUIDATION,
    },
    {
      id: 'close_anytime',
      title: strings('perps.tutorial.close_anytime.title'),
      description: strings('perps.tutorial.close_anytime.description'),
      artboard: Artboard.CLOSE,
    },
  ];
  if (!hasClosingScreen) return screens;
  const ready: TutorialScreen = {
    id: 'ready_to_trade',
    title: strings('perps.tutorial.ready_to_trade.title'),
    description: strings('perps.tutorial.ready_to_trade.description'),
    artboard: Artboard.READY,
  };
  return [...screens, ready];
}
