/*
 * Draws a question with Ok and Cancel and runs the handler of the answer that the user gives, with
 * Escape and the closing of the dialog taken as Cancel. `ControlledConfirmDialog` shows the
 * question that is in the window's state. It marks the question as answered at once, and empties
 * the state when the handler has finished, unless another question is there by then. The mark has
 * to come first, since the state cancels a question that leaves it unanswered.
 */
import { Mutex } from "es-toolkit";
import { observer } from "mobx-react";
import type { ReactNode, SyntheticEvent } from "react";
import { use, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { getBackgroundOfWhite, getReadableText } from "#core/utilities/texts/readable-colors.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { AsyncButton } from "#ui/components/buttons/button.tsx";
import { Icon } from "#ui/components/icons/icon.tsx";
import { tellOfContributionFailureInjectable } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";
import {
  answeredConfirmationsInjectable,
  type ConfirmDialogProps,
  closeConfirmDialogInjectable,
  confirmDialogStateInjectable,
} from "./confirm-dialog-state.ts";
import { Dialog } from "./dialog.tsx";
import { DialogTitleContext } from "./dialog-title.ts";
import { PlaceLine } from "./place.tsx";
import { runAnswerInjectable } from "./run-answer.tsx";

/** A text as it is, or what a function gives. */
export const renderLabel = (label: string | (() => ReactNode)): ReactNode =>
  typeof label === "string" ? label : label();

/**
 * Also the word a failure is told with, as in "Confirmation action failed".
 */
type Name = "Confirmation" | "Cancellation";

const Question = ({
  message,
  place,
  labelOk = "Ok",
  labelCancel = "Cancel",
  icon = <Icon small material="warning" />,
  ok,
  cancel,
  okButtonProps,
  cancelButtonProps,
  className,
  onAnswer = noop,
  onAnswered,
  ...dialogProps
}: ConfirmDialogProps & {
  readonly onAnswer?: () => void;
  readonly onAnswered: () => void;
}) => {
  const runAnswer = useInject(runAnswerInjectable);
  // Kept in state, so that both answers share one lock across renders: a Cancel pressed while `ok`
  // is at work waits for it to end.
  const [lock] = useState(() => new Mutex());
  const [underWay] = useState(() => new Set<Name>());

  // Takes an answer from the press to its end. If Ok is pressed twice, the first press puts
  // "Confirmation" into `underWay` and the second returns at once, so `ok` runs once. The name is
  // taken out again after the handler, so a dialog that is still rendered can be answered anew.
  const answer = async (name: Name, act: (() => unknown) | undefined) => {
    if (underWay.has(name)) {
      return;
    }

    underWay.add(name);
    // Comes before any waiting, so that a question which is replaced while its handler runs
    // already counts as answered.
    onAnswer();
    await lock.acquire();
    await runAnswer(name, act, place?.clusterId);
    underWay.delete(name);
    onAnswered();
    lock.release();
  };

  const getButtonProps = (name: Name, act: (() => unknown) | undefined) => ({
    onClick: (event: SyntheticEvent) => {
      // Keeps the click from handlers further up the tree, and from a default such as submitting a
      // form.
      event.preventDefault();
      event.stopPropagation();

      return answer(name, act);
    },
    // A key that is still held has opened the dialog.
    onKeyDown: (event: React.KeyboardEvent) => {
      // Preventing the default keeps the browser from turning the repeated key into a click.
      if (event.repeat) {
        event.preventDefault();
      }
    },
  });

  return (
    <Dialog
      className={cssNames("ConfirmDialog", className)}
      isOpen
      close={() => void answer("Cancellation", cancel)}
      {...dialogProps}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: Escape is for the dialog as a whole */}
      <div
        className="confirm-dialog"
        onKeyDown={(event) => {
          // Stopped here, Escape does not reach the `Dialog` around, which would hide at once. The
          // question stays until `cancel` has finished, and the key also works when the dialog is
          // pinned.
          if (event.code === "Escape" && !event.repeat) {
            event.stopPropagation();
            void answer("Cancellation", cancel);
          }
        }}
      >
        <div className="confirm-header">
          <ConfirmTitle icon={icon} />
        </div>
        <div className="confirm-content">{renderLabel(message)}</div>
        {place && (
          <div className="confirm-place">
            <PlaceLine {...place} />
          </div>
        )}
        <div className="confirm-buttons">
          <AsyncButton
            plain
            className="cancel"
            label={renderLabel(labelCancel)}
            {...getButtonProps("Cancellation", cancel)}
            {...cancelButtonProps}
          />
          <AsyncButton
            primary
            autoFocus
            className="ok"
            label={renderLabel(labelOk)}
            {...getButtonProps("Confirmation", ok)}
            {...okButtonProps}
          />
        </div>
      </div>
    </Dialog>
  );
};

/**
 * A component of its own, because the title id comes from the `Dialog` that `Question` renders,
 * and `Question` itself is above that provider.
 */
const ConfirmTitle = ({ icon }: Pick<ConfirmDialogProps, "icon">) => (
  <span className="confirm-header-title" id={use(DialogTitleContext)}>
    {icon} Confirm
  </span>
);

/** Asks as long as it is rendered. Its answers also close the window's own confirm dialog. */
export const ConfirmDialog = (props: ConfirmDialogProps) => (
  <Question {...props} onAnswered={useInject(closeConfirmDialogInjectable)} />
);

/** Each question has a dialog of its own, so that one can be asked while another is being dealt with. */
const keys = new WeakMap<ConfirmDialogProps, number>();
let lastKey = 0;

/**
 * Gives an object the same key on each render and a new object the next number: the first question
 * gets 1, the second 2, even if their texts are equal.
 */
const getKey = (parameters: ConfirmDialogProps) => {
  const key = keys.get(parameters) ?? ++lastKey;
  keys.set(parameters, key);

  return key;
};

/** The confirm dialog of the window. */
export const ControlledConfirmDialog = observer(() => {
  const state = useInject(confirmDialogStateInjectable);
  const answered = useInject(answeredConfirmationsInjectable);
  const close = useInject(closeConfirmDialogInjectable);
  const tellOfFailure = useInject(tellOfContributionFailureInjectable);
  const parameters = state.get();

  return (
    parameters && (
      <FailureBoundary
        key={getKey(parameters)}
        onFailure={(error) => {
          tellOfFailure(error, { surface: "confirm-dialog", id: "question" });
          // The question leaves the state unanswered, so its `cancel` runs and a waiting `confirm`
          // gets false.
          close();
        }}
      >
        <Question
          {...parameters}
          onAnswer={() => answered.add(parameters)}
          onAnswered={() => {
            // `ok` may have asked another question meanwhile, and that one must stay open.
            // Questions are compared as objects, so equal texts don't make them the same.
            if (state.get() === parameters) {
              close();
            }
          }}
        />
      </FailureBoundary>
    )
  );
});

/**
 * Some rules rest on the order of the markup: if a place line directly follows the message, the
 * padding below the message shrinks from 24px to 8px, which brings the two together.
 */
export const confirmDialogStylesheet = asStylesheet({
  id: "ui/components/modals/confirm-dialog.css",
  css: `
.ConfirmDialog {
  .confirm-dialog { display: flex; flex-direction: column; min-height: 0; }

  .confirm-header {
    flex: none;
    padding: 12px;
    border-bottom: 1px solid var(--modalDividerColor);
    background: var(--modalHeaderBg);
    text-align: center;
  }

  .confirm-header-title {
    display: flex;
    align-items: center;
    justify-content: center;
    gap: 4px;
    color: var(--grey10);
    font-size: 0.875rem;
    font-weight: 600;

    .Icon { color: ${getReadableText("var(--colorSoftError)")}; }
  }

  .confirm-content {
    display: flex;
    align-items: center;
    min-height: 0;
    overflow: auto;
    padding: 24px;
    background: var(--modalContentBg);
    overflow-wrap: anywhere;

    > :not(.Icon) { flex: 1; min-width: 0; }
    .warning { margin-top: 8px; font-size: var(--font-size-small); }
  }

  .confirm-content:has(+ .confirm-place) { padding-bottom: 8px; }
  .confirm-place { flex: none; padding: 0 24px 24px; background: var(--modalContentBg); }

  .confirm-buttons {
    display: flex;
    flex: none;
    justify-content: flex-end;
    gap: 8px;
    padding: 12px;
    border-top: 1px solid var(--modalDividerColor);
    background: var(--modalFooterBg);
  }

  /* Elsewhere the class colours texts. */
  &.warning { color: inherit; }
  &.warning .Button.ok { background: ${getBackgroundOfWhite("var(--colorSoftError)")}; }
}
`,
});
