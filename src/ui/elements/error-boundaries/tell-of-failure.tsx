import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import {
  ownerOfErrorInjectionToken,
  tellOfFailureInjectionToken,
} from "#core/failures/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Div, P } from "#ui/elements/elements.ts";

/** The owner of an error, as the user is told, and what can be done about it. */
export type OwnerNotice = {
  /** For example `the extension "Flux"`. */
  readonly owner: string;
  readonly actions: readonly {
    readonly id: string;
    readonly label: string;
    /** Calls `clearError` once the error is over. */
    readonly run: (clearError: () => void) => Promise<void>;
  }[];
};

/** Asks all who may own an error. Who fails to answer is left out. */
export const answersOfOwnersOfErrorInjectable = make(
  "answers-of-owners-of-error",
  (di) =>
    async (error: unknown, where: { readonly uiOrigin: string }): Promise<OwnerNotice[]> => {
      const answers = await Promise.allSettled(
        di
          .injectMany(ownerOfErrorInjectionToken)
          .map((getOwner) => Promise.try(getOwner, error, where)),
      );

      return answers.flatMap((answer) => {
        if (answer.status === "rejected" || !answer.value) {
          return [];
        }

        const { owner, actions } = answer.value;

        return [
          {
            owner: `the ${owner.kind} "${owner.name}"`,
            actions: actions.map(({ id, label, act, clearsError }) => ({
              id,
              label,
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

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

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
    <P>{messageOf(error)}</P>
    <Div $flex={{ direction: "horizontal", gap: "s", horizontalAlign: "right" }}>
      {actions.map(({ id, label, run }) => (
        <Button
          key={id}
          accent
          label={label}
          onClick={() => {
            close();
            void run(noop);
          }}
        />
      ))}
    </Div>
  </Div>
);

export const tellOfFailureInjectable = provide(tellOfFailureInjectionToken, (di) => {
  const getAnswers = di.inject(answersOfOwnersOfErrorInjectable);
  const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);
  /** One notification at a time for the same kind of failure of the same owner. */
  const shown = new Set<string>();

  return withOrphanPromiseFor("tell-of-failure")(async (error, { id, whatFailed }) => {
    const notices = await getAnswers(error, { uiOrigin: "error-notification" });
    const [showError] = di.injectMany(showErrorNotificationInjectionToken);

    for (const { owner, actions } of notices) {
      const key = JSON.stringify([owner, id]);

      if (showError && !shown.has(key)) {
        shown.add(key);
        const forget = () => shown.delete(key);
        const remove = showError(
          <FailureNotification
            sentence={whatFailed(owner)}
            error={error}
            actions={actions}
            close={() => {
              forget();
              remove();
            }}
          />,
          { onClose: forget },
        );
      }
    }
  });
});
