/*
 * Draws the row of buttons below the card of an installed extension. What is offered follows from
 * the record: an action it lacks has no button, unless a reason explains why removal is blocked.
 * Clicks close the card first and then start the action without waiting for it.
 */
import { observer } from "mobx-react";
import { useEffect, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  ContentCopyIcon,
  DeleteOutlineIcon,
  EditIcon,
  ShareIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Div } from "#ui/elements/elements.ts";
import { type CardProps, extensionsNavigatorActionsInjectable } from "./actions.ts";

const PublishButton = ({ record, uiOrigin, close }: CardProps) => {
  const { publish, publishBlockedBecause } = record;
  // Undefined stands for nothing in the way, also while the answer is still awaited.
  const [reason, setReason] = useState<string>();

  useEffect(() => {
    // An answer that arrives after the card is gone, or after the record brought another check, is
    // dropped and cannot overwrite a newer reason.
    let isCurrent = true;
    void publishBlockedBecause?.().then((found) => isCurrent && setReason(found));

    return () => {
      isCurrent = false;
    };
  }, [publishBlockedBecause]);

  return (
    publish && (
      <PlainButton
        Icon={ShareIcon}
        $enabled={!reason}
        $tooltip={reason}
        $onClick={() => {
          close();
          void publish(uiOrigin);
        }}
      >
        Publish
      </PlainButton>
    )
  );
};

/** The actions on an extension, below its card. */
export const CardButtons = observer(({ record, uiOrigin, close }: CardProps) => {
  const { clone } = useInject(extensionsNavigatorActionsInjectable);
  const { name, origin, activity, uninstall, removalBlockedBecause, openForDevelopment } = record;
  // Cloning needs a public extension with a known repository, and somebody who provides the
  // action.
  const isCloned = origin === "Public" && record.repositoryUrl !== undefined && clone;
  // Wraps an action for use as a click handler; its promise is dropped, so failures have to be
  // handled by the action itself.
  const act = (action: () => unknown) => () => {
    close();
    void action();
  };

  // Uninstall also appears when only a reason against removal exists: it is then disabled, with
  // that reason as its tooltip.
  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      {(uninstall || removalBlockedBecause) && (
        <PlainButton
          Icon={DeleteOutlineIcon}
          $color="accent"
          $enabled={!activity && uninstall !== undefined}
          $tooltip={removalBlockedBecause}
          $onClick={act(() => uninstall?.(uiOrigin))}
        >
          Uninstall
        </PlainButton>
      )}
      <Div $flexChild />
      {isCloned && (
        <PlainButton Icon={ContentCopyIcon} $onClick={act(() => clone({ name, uiOrigin }))}>
          Clone
        </PlainButton>
      )}
      <PublishButton record={record} uiOrigin={uiOrigin} close={close} />
      {openForDevelopment && (
        <PrimaryButton Icon={EditIcon} $onClick={act(() => openForDevelopment(uiOrigin))}>
          Edit
        </PrimaryButton>
      )}
    </Div>
  );
});
