/*
 * Lets a name be typed in the row itself, for renaming an entity or creating one. Both registered
 * components wrap NameInput and differ in what submitting and closing do. Closing runs through
 * focus: leaving moves the focus to the row, the field blurs, and the blur calls onClose. While a
 * name is being submitted the blur is ignored, so the field survives until the outcome is known; a
 * refused name is reported and can be corrected.
 */
import { observer } from "mobx-react";
import { type ComponentProps, useEffect, useRef, useState } from "react";
import {
  closeRenamingEntityInjectionToken,
  entityContextualDisplayNameInjectionToken,
  onEntityRenameInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { stopPropagation } from "#core/utilities/page/stop-propagation.ts";
import { Input } from "#ui/elements/elements.ts";
import { creatingInjectable } from "../creating.ts";
import { findNavigatorBranchInjectable } from "../tree.ts";
import { NavigatorNodeCreateInput, NavigatorNodeRenameInput } from "./contracts.ts";

export const tellOfRefusedNameInjectable = make(
  "tell-of-refused-name",
  (di) => (error: unknown) => {
    // Each registered notifier gets the error as text; with none registered, nothing is shown.
    for (const showError of di.injectMany(showErrorNotificationInjectionToken)) {
      showError(formatUnknownError(error));
    }
  },
);

/** Enter takes the name, and leaving the field leaves everything as it was. */
const NameInput = ({
  label,
  name,
  isBusy = false,
  onSubmit,
  onClose,
}: {
  readonly label: string;
  readonly name: string;
  readonly isBusy?: boolean;
  readonly onSubmit: (name: string) => Promise<unknown>;
  readonly onClose: () => void;
}) => {
  const field = useRef<HTMLInputElement>(null);
  // Takes the name just once, at mounting. Should the name prop change later, the typed text
  // stays, but submit compares with the new name.
  const [text, setText] = useState(name);
  const [isSubmitting, setIsSubmitting] = useState(false);
  const tellOfRefusal = useInject(tellOfRefusedNameInjectable);

  // Selects the whole text once after mounting, so that typing replaces the old name.
  useEffect(() => field.current?.select(), []);

  const getRow = () => field.current?.closest<HTMLElement>('[role="treeitem"]');
  // Calls no onClose itself: focusing the row blurs the field, and onBlur closes it.
  const leave = () => getRow()?.focus();

  const submit = async () => {
    const newName = text.trim();

    // Blank or unchanged text counts as leaving, without a call to onSubmit. With the name "web",
    // typing " web " trims to "web" and just leaves.
    if (!newName || newName === name) {
      leave();

      return;
    }

    // Looked up before the await, since a successful submit may remove the field, and then the row
    // could no longer be found from it.
    const row = getRow();
    // Makes the field read-only and keeps a blur from closing it. It is reset on failure only, so
    // after a success the move of focus to the row doesn't call onClose again.
    setIsSubmitting(true);

    try {
      await onSubmit(newName);
      // The keys act on the row again.
      row?.focus();
    } catch (error) {
      tellOfRefusal(error);
      // Makes the field editable again with the refused text still in it.
      setIsSubmitting(false);
      field.current?.focus();
    }
  };

  return (
    <Input
      ref={field}
      className="NavigatorNameInput"
      aria-label={label}
      value={text}
      readOnly={isSubmitting || isBusy}
      onChange={({ target }) => setText(target.value)}
      onClick={stopPropagation}
      onDoubleClick={stopPropagation}
      onBlur={() => isSubmitting || onClose()}
      onKeyDown={(event) => {
        // Keeps typed keys from the handlers of the row and the tree around the field, for which
        // they could be commands.
        event.stopPropagation();

        // The promise can be dropped because submit catches a rejected onSubmit itself.
        if (event.key === "Enter") {
          void submit();
        } else if (event.key === "Escape") {
          leave();
        }
      }}
    />
  );
};

export const navigatorNodeRenameInput = getInjectableComponent2({
  id: "navigator-node-rename-input-component",
  injectionToken: NavigatorNodeRenameInput,
  Component: ({ entity }) => {
    const rename = useInject(onEntityRenameInjectionToken);
    const close = useInject(closeRenamingEntityInjectionToken);
    const getName = useInject(entityContextualDisplayNameInjectionToken);

    return (
      <NameInput
        label="New name"
        name={getName(entity)}
        onSubmit={async (name) => {
          // Closing waits for the rename. If that rejects, close is skipped and NameInput keeps
          // the field open for another try.
          await rename(entity, name);
          close();
        }}
        onClose={close}
      />
    );
  },
});

export const navigatorNodeCreateInput = getInjectableComponent2({
  id: "navigator-node-create-input-component",
  injectionToken: NavigatorNodeCreateInput,
  Component: observer(({ entity, node }: ComponentProps<typeof NavigatorNodeCreateInput>) => {
    const { create, cancel } = useInject(creatingInjectable);
    const findBranch = useInject(findNavigatorBranchInjectable);
    // The placeholder's parent is searched by uid on each render. Without one there is nothing to
    // create under, and no input is drawn.
    const parent = findBranch(({ metadata }) => metadata.uid === node.parentId)?.value;

    return (
      parent && (
        <NameInput
          label="Name"
          name=""
          isBusy={entity.status?.phase === "creating"}
          onSubmit={(name) => create(parent, name)}
          onClose={cancel}
        />
      )
    );
  }),
});
