import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  type MainViewTabSiblingProps,
  mainViewTabSiblingComponentInjectionToken,
} from "../contracts.ts";

/** The components that others show beside the content of a tab. */
export const TabSiblings = observer((props: MainViewTabSiblingProps) =>
  useInject(computedInjectManyWithMetaInjectionToken)(mainViewTabSiblingComponentInjectionToken)
    .get()
    .map(({ instance, meta: { id } }) => (
      <ContributionErrorBoundary
        key={id}
        surface="main-view-tab-sibling"
        id={id}
        Contribution={instance}
        contributionProps={props}
      />
    )),
);
