/*
 * Builds the page of the preferences that lists integrations by section. The outer component maps
 * the computed sections to section components, and each of those reads its own items. A shared
 * observable holds the id of a section that the user is to be led to: the mounted section with
 * that id takes the request, unfolds its table and scrolls itself into view.
 */
import { autorun, runInAction } from "mobx";
import { observer } from "mobx-react";
import { Fragment, useEffect, useRef } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  SectionBlockSeparator,
  SectionGroup,
  SectionGroupSeparator,
} from "#ui/components/layout/sections.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  getPreferencePageItemInjectable,
  getPreferenceTabInjectable,
  integrationsPreferencePageItemToken,
  pendingSectionIdInjectionToken,
} from "#workspace/preferences/contracts.ts";
import type { IntegrationPreferencesSection } from "../contracts.ts";
import {
  expandOnlySectionTableInjectable,
  integrationPreferencesSectionsInjectable,
  itemsForSectionInjectable,
} from "./sections.ts";

export const integrationsPreferenceTabInjectable = getPreferenceTabInjectable(
  "integrations-preference-tab",
  { id: "integrations-tab", kind: "integrations", label: "Integrations", orderNumber: 51 },
);

export const IntegrationPreferencesSectionComponent =
  getInjectableComponent<IntegrationPreferencesSection>({
    id: "integration-preferences-section-component",
    Component: observer(({ id, label, description }: IntegrationPreferencesSection) => {
      // The same computed value, by the same id, decides whether the section is listed at all.
      const items = useInject(itemsForSectionInjectable, id).get();
      const pendingSectionId = useInject(pendingSectionIdInjectionToken);
      const expandOnlyTableOf = useInject(expandOnlySectionTableInjectable);
      const box = useRef<HTMLDivElement>(null);

      // The autorun runs on mounting and again when the pending id changes, so it serves a request
      // made before the page was open as well as a later one. Its disposer is returned to React
      // and ends it on unmounting.
      useEffect(
        () =>
          autorun(() => {
            if (pendingSectionId.get() === id) {
              // Cleared so that a request is served once, and a later mount does not scroll again.
              // The change reruns this autorun, which then finds no match.
              runInAction(() => pendingSectionId.set(undefined));
              expandOnlyTableOf(id);
              box.current?.scrollIntoView({ behavior: "smooth", block: "nearest" });
            }
          }),
        [id, pendingSectionId, expandOnlyTableOf],
      );

      // Separators stand only between items: of three, the second and third have one before them.
      // Each item has an error boundary of its own, to keep a failure from its neighbours.
      return (
        <Div ref={box} $flex={{ direction: "vertical", gap: "m" }}>
          <SectionGroup.Title>{label}</SectionGroup.Title>
          {description && <P>{description}</P>}
          <SectionGroup>
            {items.map((item, index) => (
              <Fragment key={item.id}>
                {index > 0 && <SectionBlockSeparator />}
                <ContributionErrorBoundary
                  surface="integration-preferences-item"
                  id={item.id}
                  Contribution={item.Component}
                  contributionProps={{ uiOrigin: "integrations-page" }}
                />
              </Fragment>
            ))}
          </SectionGroup>
        </Div>
      );
    }),
  });

export const IntegrationPreferencesSections = getInjectableComponent({
  id: "integration-preferences-sections-component",
  Component: observer(() => (
    <Div $flex={{ direction: "vertical" }}>
      {useInject(integrationPreferencesSectionsInjectable)
        .get()
        .map((section, index) => (
          <Fragment key={section.id}>
            {index > 0 && <SectionGroupSeparator />}
            <IntegrationPreferencesSectionComponent {...section} />
          </Fragment>
        ))}
    </Div>
  )),
});

export const integrationsSectionsBlockInjectable = getPreferencePageItemInjectable(
  "integrations-sections-block",
  integrationsPreferencePageItemToken,
  { id: "integrations-sections-block", orderNumber: 10, Component: IntegrationPreferencesSections },
);
