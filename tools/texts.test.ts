import { expect, it } from 'vitest';
import { findPlaceholderFaults, findTextFaults, findUntranslated } from './texts';

const texts = {
  login: { title: 'Welcome', hint: 'Try again', badges: { hot: 'Hot', new: 'New' } },
  send: { amount: 'Send {{amount}}' },
};

it('finds texts that are missing and texts that nothing shows', () => {
  const source = `strings('login.title'); strings(\`login.badges.\${badge}\`); strings('login.gone'); open('send.gone');`;
  expect(findTextFaults({ texts, sources: [{ file: 'a.ts', source }] })).toEqual({
    missing: ['a.ts: there is no text login.gone'],
    unused: ['login.hint', 'send.amount'],
  });
});

it('finds translations that lose a value', () => {
  const translation = { login: { title: 'Willkommen' }, send: { amount: 'Sende {{betrag}}' } };
  expect(findPlaceholderFaults({ texts, translation })).toEqual([
    'the placeholders of send.amount differ from the English ones',
  ]);
});

it('finds texts that a language lacks, but not those of the developer options', () => {
  const translation = { login: { title: 'Willkommen', badges: { hot: 'Heiß' } }, send: { amount: 'Sende {{amount}}' } };
  const all = { ...texts, developer: { done: 'Done' } };
  expect(findUntranslated({ texts: all, translation })).toEqual(['login.hint', 'login.badges.new']);
});
