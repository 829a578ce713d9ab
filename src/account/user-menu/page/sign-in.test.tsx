/*
 * Runs the real sign-in with the real warning about lost texts, and replaces all that lies around
 * them: the recovery of tokens, the dialog and the request to main. Counting dialogs and requests
 * shows whether the user was asked and whether the sign-in went on.
 */
import { expect, it } from "vitest";
import { textsLostBySigningOutInjectionToken } from "#account/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { substitute } from "#testing/overrides.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import { warnOfLostTextsInjectable } from "./lost-texts.ts";
import {
  mayChangeAccountInjectable,
  pendingSignInsInjectable,
  recoverTokensInjectable,
  signInInjectable,
} from "./sign-in.ts";

// The first row answers false and still signs in once, which proves that no question was asked.
// The other two differ only in the answer, so that alone decides between 0 and 1 sign-ins.
it.each([
  { texts: [], answer: false, questions: 0, signIns: 1 },
  { texts: ["Deployment: shop/web"], answer: false, questions: 1, signIns: 0 },
  { texts: ["Deployment: shop/web"], answer: true, questions: 1, signIns: 1 },
])(
  "asks before another account may close $texts, and goes on if the user says $answer",
  async (expected) => {
    const di = createContainer("window");
    di.register(
      mayChangeAccountInjectable,
      pendingSignInsInjectable,
      recoverTokensInjectable,
      signInInjectable,
      warnOfLostTextsInjectable,
    );
    const questions: unknown[] = [];
    let signIns = 0;
    // Passes the step before the question, so a sign-in can be stopped only by the answer.
    substitute(di, recoverTokensInjectable, async () => true);
    substitute(di, textsLostBySigningOutInjectionToken, async () => expected.texts);
    substitute(di, showErrorNotificationInjectionToken, () => () => {});
    substitute(di, confirmInjectionToken, async ({ message }) => {
      questions.push(message);

      return expected.answer;
    });
    // Starting the authentication is the only request on this path, so each call counts as a
    // sign-in.
    substitute(di, requestFromChannelInjectionToken, (async () => {
      signIns += 1;

      return result.ok({});
    }) as never);

    await di.inject(signInInjectable)();

    expect({ questions: questions.length, signIns }).toEqual({
      questions: expected.questions,
      signIns: expected.signIns,
    });
    // The user must be told which text is at stake, not just that there is one.
    expect(questions.join()).toContain(expected.texts.join());
  },
);
