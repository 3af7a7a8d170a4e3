export const experienceEnhancerModalTexts = {
  title: 'News and offers for you?',
  paragraph1: 'We would also use your usage data to',
  bullet1: 'show you features that you may like',
  bullet2: 'tell you of news and offers of ours',
  bullet3: 'see which of our advertisements work',
  paragraph2: 'You can change your mind in the settings at any time.',
  link: 'More about usage data',
  cancel: 'No thanks',
  accept: 'Agree',
} as const;
