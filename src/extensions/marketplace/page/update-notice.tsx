/*
 * Shows a notice with a button when an installed extension has a version to move to, and nothing
 * otherwise. The wording follows from the action state, which is read reactively, so the notice
 * goes once the state is no longer an update.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { ArrowCircleUpIcon } from "#ui/components/icons/named-icons.tsx";
import { Notice } from "#ui/components/indicators/notice.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import type { PublicExtensionRequest } from "../contracts.ts";
import { UpdateButton, whyUpdate } from "./action-buttons.tsx";
import { publicExtensionActionStateInjectable } from "./updates.ts";

export const UpdateNotice = getInjectableComponent<PublicExtensionRequest>({
  id: "update-notice-of-public-extension",
  PlaceholderComponent: () => null,
  Component: observer(({ name, uiOrigin }) => {
    const state = useInject(publicExtensionActionStateInjectable)(name);

    if (state.kind !== "update") {
      return null;
    }

    // At most one of toFit and toPermit is true, as both come from a single cause. Either makes
    // the button name its target, such as "Switch to 1.4.0", while an ordinary update just says
    // "Update". The extra line explains why a pinned extension is offered another version at all.
    const { toFit, toPermit, fromVersion, toVersion, pinned } = state;
    const title = toFit
      ? "A version that fits this Ostrel"
      : toPermit
        ? "A version your organization allows"
        : "New version available";

    return (
      <Notice $flex={{ verticalAlign: "center", gap: "s" }}>
        <ArrowCircleUpIcon $size="xl" />
        <Div $flex={{ direction: "vertical" }} $flexChild="shrinkable">
          <Span $color="textHighlight">{title}</Span>
          <span>
            v{fromVersion} → v{toVersion}
          </span>
          {pinned && <span>{whyUpdate(state)}</span>}
        </Div>
        <UpdateButton
          name={name}
          uiOrigin={uiOrigin}
          state={state}
          label={toFit || toPermit ? `Switch to ${toVersion}` : "Update"}
        />
      </Notice>
    );
  }),
});
