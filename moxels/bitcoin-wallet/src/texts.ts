import { defineTexts } from '@nembra/chain-moxel';
import { translations } from './translations';

export const en = {
  waiting: 'Part of your bitcoin is still on its way to you. Wait for its confirmation, or send less.',
  refused: 'The Bitcoin network refused this transaction.',
  changeable: 'It could be changed after you have signed it.',
  data: 'Data',
  unknownOutput: 'It pays to somebody in a form that cannot be shown.',
};

export const say = defineTexts(en, translations);
