/*
 * Draws the contexts attached to a chat message and offers the user ways to add more. Three small
 * components are registered under tokens from the contracts, and the tokens themselves are used as
 * JSX elements, so the button and the removable variant both reach the basic visualization through
 * its token. The row at the end reads the attached contexts of one conversation, which are shared
 * observable state, and places the components that can add contexts after them.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import {
  addExplicitContextComponentInjectionToken,
  visualizationComponentInAddExplicitContextInjectionToken,
} from "#core/ai-chat/contracts.ts";
import type { ContextPart } from "#core/ai-engine/messages/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { ClearIcon } from "#ui/components/icons/named-icons.tsx";
import { Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  ExplicitContextVisualization,
  ExplicitContextVisualizationButton,
  ExplicitContextVisualizationWithRemove,
  explicitContextKindInjectionToken,
} from "../contracts.ts";
import { conversationInjectable } from "./conversation.ts";

export const ExplicitContextVisualizationComponent = getInjectableComponent({
  id: "explicit-context-visualization",
  injectionToken: ExplicitContextVisualization,
  Component: observer(({ context }: { readonly context: ContextPart }) => {
    // The kind of the context picks the component. Destructuring takes the first contribution and
    // leaves `Own` undefined when none is registered for that kind.
    const [Own] = useInject(computedInjectManyInjectionToken)(
      visualizationComponentInAddExplicitContextInjectionToken.for(context.kind),
    ).get();

    // Without a component of its own, a context shows its bare kind as text, so a new kind is
    // visible before anyone contributes a drawing for it. The cast to `never` is needed because
    // the payload's type depends on a kind known only at run time; the lookup by `context.kind` is
    // what pairs payload and component.
    return Own ? (
      <ContributionErrorBoundary
        surface="ai-chat-context"
        id={context.kind}
        Contribution={Own}
        contributionProps={{ payload: context.payload as never }}
      />
    ) : (
      context.kind
    );
  }),
});

export const ExplicitContextVisualizationButtonComponent = getInjectableComponent({
  id: "explicit-context-visualization-button",
  injectionToken: ExplicitContextVisualizationButton,
  Component: ({ context, onClick }) => (
    <PlainButton $onClick={onClick}>
      <ExplicitContextVisualization context={context} />
    </PlainButton>
  ),
});

export const ExplicitContextVisualizationWithRemoveComponent = getInjectableComponent({
  id: "explicit-context-visualization-with-remove",
  injectionToken: ExplicitContextVisualizationWithRemove,
  // Removal is left to the caller: this component changes no state and only passes `onRemove` to
  // the button.
  Component: ({ context, onRemove }) => (
    <Div
      $flex={{ verticalAlign: "center", gap: "xxs" }}
      $padding={{ left: "xs" }}
      $border={{ radius: "m", color: "borderPrimary" }}
      $font={{ size: "xs" }}
    >
      <ExplicitContextVisualization context={context} />
      <IconButton Icon={ClearIcon} iconSize="m" label="Remove" $onClick={onRemove} />
    </Div>
  ),
});

/** The contexts that the user has added to his next message, and those that he may add. */
export const ExplicitContexts = observer(
  ({ conversationId }: { readonly conversationId: string }) => {
    const { attached } = useInject(conversationInjectable, conversationId);
    const injectMany = useInject(computedInjectManyInjectionToken);
    // Two lookups are chained: first the registered kinds, then the adding components of each
    // kind. They are flattened before sorting, so two kinds with two and one components give one
    // list of three, ordered across kinds and not kind by kind. Both lookups are reactive, so
    // contributions that come or go redraw the row.
    const choices = orderByOrderNumber(
      injectMany(explicitContextKindInjectionToken)
        .get()
        .flatMap((kind) => injectMany(addExplicitContextComponentInjectionToken.for(kind)).get()),
    );

    // This return has to stay below the `useInject` calls, since React needs the same hooks in the
    // same order on every render. It avoids an empty flex row.
    if (attached.length === 0 && choices.length === 0) {
      return null;
    }

    // The index in the key tells two attached contexts of one kind apart. Choices are keyed by
    // `name` alone, so names have to differ across all kinds.
    return (
      <Div $flex={{ verticalAlign: "center", gap: "xs", wrap: true }}>
        {attached.map((context, index) => (
          <ExplicitContextVisualizationWithRemove
            key={`${context.kind}-${index}`}
            context={context}
            onRemove={() => runInAction(() => void attached.remove(context))}
          />
        ))}
        {choices.map(({ name, Component }) => (
          <ContributionErrorBoundary
            key={name}
            surface="ai-chat-context"
            id={name}
            Contribution={Component}
            contributionProps={{ conversationId }}
          />
        ))}
      </Div>
    );
  },
);
