export default {
  menu_entry: 'Back up your wallet',
  title: 'Back up your wallet',
  description: 'Your recovery phrase is the only way back to your money if this phone is lost.',
  need_paper: 'Have pen and paper ready',
  need_privacy: 'Make sure nobody can see your screen',
  need_time: 'It takes about two minutes',
  start: 'Start',
  alert: 'If this phone is lost now, so is your money.',
  back_up: 'Back up now',
  remind_me_later: 'Remind me later',
  learn_more: 'Learn more',
} as const;
