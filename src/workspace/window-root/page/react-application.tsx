/*
 * Builds the React tree of a window from what features register: the children, the surroundings
 * put around them, and one boundary outside it all. Observers read both lists from the container,
 * so the tree follows when registrations change. A child that fails costs only its own place,
 * while a failing surrounding empties the window and is told of through the outer boundary.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import {
  type ComponentDi,
  DiContextProvider,
  useInject,
} from "#core/container/components/use-inject.ts";
import {
  computedInjectManyInjectionToken,
  computedInjectManyWithMetaInjectionToken,
} from "#core/container/reactive/computed-inject-many.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";
import {
  reactApplicationChildInjectionToken,
  reactApplicationHigherOrderComponentInjectionToken,
} from "../contracts.ts";
import { tellOfWindowContentFailureInjectable } from "./tell-of-content-failure.ts";

const Children = observer(() => {
  const children = useInject(computedInjectManyWithMetaInjectionToken)(
    reactApplicationChildInjectionToken,
  );

  // `toSorted` leaves the shared list as it is, and the fixed locale keeps the order the same
  // whatever the user's language.
  return children
    .get()
    .toSorted((one, other) => one.meta.id.localeCompare(other.meta.id, "en"))
    .map(({ instance, meta: { id } }) => (
      <ContributionErrorBoundary
        key={id}
        surface="react-application-child"
        id={id}
        Contribution={instance}
      />
    ));
});

const WindowContent = observer(() => {
  const surroundings = useInject(computedInjectManyInjectionToken)(
    reactApplicationHigherOrderComponentInjectionToken,
  );

  // Goes from the last to the first: [A, B] puts B around the children and then A around B.
  return surroundings
    .get()
    .reduceRight<ReactNode>(
      (content, Surrounding) => <Surrounding>{content}</Surrounding>,
      <Children />,
    );
});

/** All that a window shows. */
export const ReactApplication = ({ di }: { readonly di: ComponentDi }) => (
  <DiContextProvider value={di}>
    <FailureBoundary onFailure={di.inject(tellOfWindowContentFailureInjectable)}>
      <WindowContent />
    </FailureBoundary>
  </DiContextProvider>
);
