import { observable, observe, runInAction } from "mobx";
import type { ReactNode } from "react";
import { make, provide } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { AsyncButtonProps } from "#ui/components/buttons/button.tsx";
import type { DialogProps } from "./dialog.tsx";
import type { Place } from "./place.tsx";
import { runAnswerInjectable } from "./run-answer.tsx";

type Label = string | (() => ReactNode);

export type ConfirmDialogProps = Omit<DialogProps, "children"> & {
  readonly message: Label;
  /** Where that is which the question is about. */
  readonly place?: Place | undefined;
  /** "Ok" unless given. */
  readonly labelOk?: Label | undefined;
  /** "Cancel" unless given. */
  readonly labelCancel?: Label | undefined;
  readonly icon?: ReactNode;
  readonly ok?: (() => unknown) | undefined;
  readonly cancel?: (() => unknown) | undefined;
  readonly okButtonProps?: Partial<AsyncButtonProps> | undefined;
  readonly cancelButtonProps?: Partial<AsyncButtonProps> | undefined;
};

/** The questions that the user has answered, or is being helped to. */
export const answeredConfirmationsInjectable = make(
  "answered-confirmations",
  () => new WeakSet<ConfirmDialogProps>(),
);

/** The question that the window's confirm dialog asks now. Whatever takes the place of a question cancels it. */
export const confirmDialogStateInjectable = make("confirm-dialog-state", (di) => {
  const state = observable.box<ConfirmDialogProps | undefined>(undefined, { deep: false });
  const answered = di.inject(answeredConfirmationsInjectable);
  const runAnswer = di.inject(runAnswerInjectable);

  observe(state, ({ oldValue, newValue }) => {
    if (newValue) {
      answered.delete(newValue);
    }

    if (oldValue && !answered.has(oldValue)) {
      void runAnswer("Cancellation", oldValue.cancel, oldValue.place?.clusterId);
    }
  });

  return state;
});

/**
 * Asks the user to confirm, with handlers of the caller's own:
 *
 *     openConfirmDialog({ message: `Remove ${name}?`, labelOk: "Remove", ok: () => remove(name) });
 */
export const openConfirmDialogInjectable = make("open-confirm-dialog", (di) => {
  const state = di.inject(confirmDialogStateInjectable);

  return (parameters: ConfirmDialogProps) => runInAction(() => state.set(parameters));
});

export const closeConfirmDialogInjectable = make("close-confirm-dialog", (di) => {
  const state = di.inject(confirmDialogStateInjectable);

  return () => runInAction(() => state.set(undefined));
});

/** `if (await confirm({ message: "Restart all pods?" })) …` */
export const confirmInjectionToken =
  getServiceInjectionToken<
    (parameters: Omit<ConfirmDialogProps, "ok" | "cancel">) => Promise<boolean>
  >("confirm");

export const confirmInjectable = provide(confirmInjectionToken, (di) => {
  const openConfirmDialog = di.inject(openConfirmDialogInjectable);

  return (parameters) =>
    new Promise<boolean>((resolve) => {
      openConfirmDialog({
        ok: () => resolve(true),
        cancel: () => resolve(false),
        ...parameters,
      });
    });
});

/** Makes a function that asks first: `$onClick={withConfirmation({ message, ok: remove })}` */
export const withConfirmationInjectable = make("with-confirmation", (di) => {
  const openConfirmDialog = di.inject(openConfirmDialogInjectable);

  return (parameters: ConfirmDialogProps) => () => openConfirmDialog(parameters);
});
