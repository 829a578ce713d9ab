/*
 * Finds out who owns an error and tells the user about it in a notification. The answers of the
 * owners are turned into notices, which the error page uses as well; here each notice becomes at
 * most one open notification per owner and kind of failure. A shared map remembers the open ones,
 * so that they are not doubled and can be closed once their owner is mended. An error that nobody
 * owns shows no notification.
 */
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import {
  forgetFailuresOfInjectionToken,
  type OwnedError,
  ownerOfErrorInjectionToken,
  tellOfFailureInjectionToken,
} from "#core/failures/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { getMessageOfError } from "#core/utilities/errors/errors.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Div, P } from "#ui/elements/elements.ts";

/** The owner of an error, as the user is told, and what can be done about it. */
export type OwnerNotice = {
  /** For example `the extension "Flux"`. */
  readonly owner: string;
  /**
   * May be empty: the owner is then named without any button.
   */
  readonly actions: readonly {
    readonly id: string;
    readonly label: string;
    /** Calls `clearError` once the error is over. */
    readonly run: (clearError: () => void) => Promise<void>;
  }[];
};

/**
 * More than wording: the result is also part of the key of a shown failure and is compared when
 * failures are forgotten, so both sides must build it here.
 */
const describeOwner = ({ kind, name }: OwnedError["owner"]) => `the ${kind} "${name}"`;

/** Asks all who may own an error. Who fails to answer is left out. */
export const answersOfOwnersOfErrorInjectable = make(
  "answers-of-owners-of-error",
  (di) =>
    async (error: unknown, where: { readonly uiOrigin: string }): Promise<OwnerNotice[]> => {
      // Promise.try turns an owner that throws at once into a rejection, and allSettled keeps one
      // rejection from losing the answers of the others.
      const answers = await Promise.allSettled(
        di
          .injectMany(ownerOfErrorInjectionToken)
          .map((getOwner) => Promise.try(getOwner, error, where)),
      );

      return answers.flatMap((answer) => {
        // An owner that does not know the error answers with nothing and is dropped like one that
        // failed.
        if (answer.status === "rejected" || !answer.value) {
          return [];
        }

        const { owner, actions } = answer.value;

        return [
          {
            owner: describeOwner(owner),
            actions: actions.map(({ id, label, act, clearsError }) => ({
              id,
              label,
              // If act fails, clearError is not called and the error stays on the page.
              run: async (clearError) => {
                await act();

                if (clearsError) {
                  clearError();
                }
              },
            })),
          },
        ];
      });
    },
);

const FailureNotification = ({
  sentence,
  error,
  actions,
  close,
}: {
  readonly sentence: string;
  readonly error: unknown;
  readonly actions: OwnerNotice["actions"];
  readonly close: () => void;
}) => (
  <Div $flex={{ direction: "vertical", gap: "xs" }}>
    <P>{sentence}</P>
    <P>{getMessageOfError(error)}</P>
    <Div $flex={{ direction: "horizontal", gap: "s", horizontalAlign: "right" }}>
      {actions.map(({ id, label, run }) => (
        <Button
          key={id}
          accent
          label={label}
          onClick={() => {
            // Closes first, so the notification is gone while the action still runs. There is no
            // error page to clear from here, hence the noop.
            close();
            void run(noop);
          }}
        />
      ))}
    </Div>
  </Div>
);

/** One notification at a time for the same kind of failure of the same owner, by both of them. */
export const shownFailuresInjectable = make(
  "shown-failures",
  () => new Map<string, { readonly owner: string; readonly close: Disposer }>(),
);

export const forgetFailuresOfInjectable = provide(forgetFailuresOfInjectionToken, (di) => {
  const shown = di.inject(shownFailuresInjectable);

  return (mended) => {
    // Goes through a copy, because close takes its entry out of the map. Only the owner is
    // compared, so failures of different kinds are all closed for it.
    for (const { owner, close } of [...shown.values()]) {
      if (owner === describeOwner(mended)) {
        close();
      }
    }
  };
});

export const tellOfFailureInjectable = provide(tellOfFailureInjectionToken, (di) => {
  const getAnswers = di.inject(answersOfOwnersOfErrorInjectable);
  const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);
  const shown = di.inject(shownFailuresInjectable);

  return withOrphanPromiseFor("tell-of-failure")(async (error, { id, whatFailed }) => {
    const notices = await getAnswers(error, { uiOrigin: "error-notification" });
    // Takes the first way to show errors, if there is one. Without any, nothing is shown or
    // remembered.
    const [showError] = di.injectMany(showErrorNotificationInjectionToken);

    for (const { owner, actions } of notices) {
      // For the extension Flux and the id "error-page", a second failure gives the same key and is
      // passed over while the first notification is open.
      const key = JSON.stringify([owner, id]);

      if (showError && !shown.has(key)) {
        // Also runs when the notification closes by itself, so that the next failure of this kind
        // is shown again.
        const forget = () => shown.delete(key);
        const close = () => {
          forget();
          remove();
        };
        // Remembered before it is shown, so that a notification closing at once finds its entry to
        // delete. close itself can be called only after showError has returned, as remove has no
        // value before that.
        shown.set(key, { owner, close });
        const remove = showError(
          <FailureNotification
            sentence={whatFailed(owner)}
            error={error}
            actions={actions}
            close={close}
          />,
          { onClose: forget },
        );
      }
    }
  });
});
