import { en } from '~/locales/en';

export const RevealSeedViewSelectorsIDs = {
  REVEAL_CREDENTIAL_BACK_BUTTON_ID: 'reveal-credential-back-button',
  REVEAL_CREDENTIAL_CONTAINER_ID: 'reveal-private-credential-screen',
  REVEAL_CREDENTIAL_SCROLL_ID: 'reveal-credential-scroll',
  PASSWORD_WARNING_ID: 'password-warning',
  REVEAL_CREDENTIAL_COPY_TO_CLIPBOARD_BUTTON: 'reveal-credential-copy-to-clipboard-button',
  SECRET_RECOVERY_PHRASE_CANCEL_BUTTON_ID: 'reveal-private-credential-cancel-button',
  SECRET_RECOVERY_PHRASE_NEXT_BUTTON_ID: 'reveal-private-credential-next-button',
  REVEAL_CREDENTIAL_BUTTON_ID: 'reveal-credential-button',
  PASSWORD_INPUT_BOX_ID: 'private-credential-password-text-input',
  REVEAL_CREDENTIAL_QR_CODE_IMAGE_ID: 'reveal-credential-qr-code-image',
  TAB_SCROLL_VIEW_TEXT: 'tab-scroll-view-text',
  TAB_SCROLL_VIEW_QR_CODE: 'tab-scroll-view-qr-code',
  SEED_PHRASE_WARNING_ID: 'seed-phrase-warning',
  WORD: 'reveal-credential-word',
} as const;

export const RevealSeedViewSelectorsText = {
  get REVEAL_CREDENTIAL_DONE() {
    return en.reveal_credential().done;
  },
  get REVEAL_CREDENTIAL_QR_CODE_TAB_ID() {
    return en.reveal_credential().qr_code;
  },
} as const;

export const SrpQuizGetStartedSelectorsText = { INTRODUCTION: 'srp-quiz-introduction' } as const;
export const SrpQuizGetStartedSelectorsIDs = { BUTTON: 'srp-quiz-get-started-button' } as const;

export const SrpSecurityQuestionOneSelectorsText = textsOfQuestion('one');
export const SrpSecurityQuestionOneSelectorsIDs = buttonsOfQuestion('one');
export const SrpSecurityQuestionTwoSelectorsText = textsOfQuestion('two');
export const SrpSecurityQuestionTwoSelectorsIDs = buttonsOfQuestion('two');

function textsOfQuestion(number: string) {
  return {
    QUESTION: `srp-quiz-question-${number}`,
    RIGHT_ANSWER_RESPONSE_TITLE: `srp-quiz-question-${number}-right-title`,
    WRONG_ANSWER_RESPONSE_TITLE: `srp-quiz-question-${number}-wrong-title`,
  };
}

function buttonsOfQuestion(number: string) {
  return {
    RIGHT_ANSWER: `srp-quiz-question-${number}-right-answer`,
    WRONG_ANSWER: `srp-quiz-question-${number}-wrong-answer`,
    RIGHT_CONTINUE: `srp-quiz-question-${number}-continue`,
    WRONG_ANSWER_TRY_AGAIN_BUTTON: `srp-quiz-question-${number}-try-again`,
  };
}

export const SelectSRPBottomSheetTestIds = { HEADER_BACK_BUTTON: 'select-srp-bottom-sheet-header-back' } as const;
