/*
 * Builds a dashboard page for a cluster out of sections that are found through an injection token.
 * getDashboard creates the token, contributes the page component for a path and turns the banner,
 * the cards and the two lower parts into contributions to that same token. When the page is drawn,
 * SectionedDashboard reads the contributions, splits them by group and gives each a SectionSlot,
 * which sets its size and puts its component behind an error boundary. A section is handed just
 * clusterId and tabId, so it has to get whatever else it shows by itself.
 */
import { partition } from "es-toolkit";
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useContributions } from "#core/container/components/use-contributions.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken, type InjectionToken } from "#core/container/injection-token.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import { OnlyIfServed } from "#resources/lists/page/only-if-served.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { Div, P } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";

/** A part of a dashboard. */
export type DashboardSection = {
  /**
   * Serves as React key, as data-section and as the id of the error boundary, so it must be unique
   * within a dashboard.
   */
  readonly id: string;
  /**
   * The page does not sort by this itself: it draws each group in the order in which
   * useContributions returns the sections.
   */
  readonly orderNumber: number;
  readonly Component: ComponentType<ClusterTab>;
  /** Across the top, where it never scrolls; beside others below that; or below these. */
  readonly group: "status" | "top" | "bottom";
  /** As high as what it holds, in place of a share of the height. */
  readonly sizing?: "hug" | undefined;
  /** How large that share is: 1, unless given. */
  readonly weight?: number | undefined;
  /** In pixels. */
  readonly minHeight?: number | undefined;
};

/**
 * Status sections get hug, top ones grow, and bottom ones either hug or a heightShare. A share of
 * 2 becomes the style "2 1 0", and a minHeight adds flexShrink 0, which has to be spread after
 * flex because that shorthand sets the shrink factor too.
 */
type SectionSlotProps = ClusterTab & {
  readonly section: DashboardSection;
  /** Takes its part of the width. */
  readonly grow?: boolean | undefined;
  /** Of the free height. */
  readonly heightShare?: number | undefined;
  /**
   * Wins over grow if both are set, because its $flexChild is spread later.
   */
  readonly hug?: boolean | undefined;
};

/** The place of a section. One that has nothing to show takes none. */
export const SectionSlot = ({
  section: { id, Component, minHeight },
  clusterId,
  tabId,
  grow = false,
  heightShare,
  hug = false,
}: SectionSlotProps) => (
  <Div
    data-section={id}
    $flex={{ direction: "vertical" }}
    $className="DashboardSection"
    {...(grow && { $flexChild: true })}
    {...(hug && { $flexChild: "fixed" })}
    {...(heightShare !== undefined && { $overflow: "hidden" })}
    $style={{
      ...(heightShare !== undefined && { flex: `${heightShare} 1 0` }),
      ...(minHeight !== undefined && { minHeight, flexShrink: 0 }),
    }}
  >
    <ContributionErrorBoundary
      surface="dashboard-section"
      id={id}
      Contribution={Component}
      contributionProps={{ clusterId, tabId }}
    />
  </Div>
);

/** What the sections registered on a token show of a cluster. */
const SectionedDashboard = observer(
  ({
    clusterId,
    tabId,
    resource,
    sections: token,
  }: KubernetesResourcePageProps & { readonly sections: InjectionToken<DashboardSection> }) => {
    const tab = { clusterId, tabId };
    const sections = useContributions(token);
    // Both splits keep the order of the contributions. What is neither "status" nor "top" ends up
    // at the bottom, the one group for which sizing and weight are read.
    const [statusSections, others] = partition(sections, ({ group }) => group === "status");
    const [topSections, bottomSections] = partition(others, ({ group }) => group === "top");

    // Status sections stand outside the scrolling Div, which is why they stay in view. A bottom
    // section with neither sizing nor weight gets the share 1. Shares of 1 and 2 split the free
    // height into one third and two thirds, unless a minHeight asks for more.
    return (
      <ClusterPage {...tab} resource={resource} $overflow="hidden">
        <Div
          $flex={{ direction: "vertical", gap: "xl" }}
          $flexChild="shrinkable"
          $backgroundColor="backgroundSecondary"
        >
          {sections.length === 0 && (
            <P $color="grey25" $padding="xl">
              No dashboard sections are registered yet.
            </P>
          )}
          {statusSections.map((section) => (
            <SectionSlot key={section.id} section={section} hug {...tab} />
          ))}
          {others.length > 0 && (
            <Div
              $flex={{ direction: "vertical", gap: "xl" }}
              $flexChild="shrinkable"
              $overflow={{ y: "auto" }}
              $padding={{ bottom: "xl" }}
            >
              {topSections.length > 0 && (
                <Div
                  $flex={{ gap: "xl", wrap: true }}
                  $flexChild="fixed"
                  $padding={{ horizontal: "xl" }}
                >
                  {topSections.map((section) => (
                    <SectionSlot key={section.id} section={section} grow {...tab} />
                  ))}
                </Div>
              )}
              {bottomSections.length > 0 && (
                <Div
                  $flex={{ direction: "vertical", gap: "xl" }}
                  $flexChild
                  $padding={{ horizontal: "xl" }}
                >
                  {bottomSections.map((section) => (
                    <SectionSlot
                      key={section.id}
                      section={section}
                      {...(section.sizing === "hug"
                        ? { hug: true }
                        : { heightShare: section.weight ?? 1 })}
                      {...tab}
                    />
                  ))}
                </Div>
              )}
            </Div>
          )}
        </Div>
      </ClusterPage>
    );
  },
);

type SectionComponent = DashboardSection["Component"];

type DashboardOptions = {
  /** Begins the ids of the dashboard and its sections. */
  readonly id: string;
  readonly path: string;
  /** The cluster has the page if it serves one of these. */
  readonly resources: readonly string[];
  /** "objects of Flux" */
  readonly name: string;
  readonly HealthBanner: SectionComponent;
  /** By their ids, from left to right. */
  readonly cards: Readonly<Record<string, SectionComponent>>;
  readonly NeedsAttention: SectionComponent;
  readonly RecentActivity: SectionComponent;
};

/** A page of a cluster that tells how something that deploys is doing. Others may add sections to it. */
export const getDashboard = ({
  id,
  path,
  resources,
  name,
  HealthBanner,
  cards,
  NeedsAttention,
  RecentActivity,
}: DashboardOptions) => {
  // Made anew by each call, so that the sections of one dashboard do not turn up in another. The
  // id must therefore differ from dashboard to dashboard.
  const sectionInjectionToken = getInjectionToken<DashboardSection>({
    id: `${id}-dashboard-section`,
  });
  // The order of this list decides the order numbers below. Cards come as Object.entries gives
  // them: as inserted, except that integer-like keys such as "2" go first. A card must not be
  // called "health", "needs-attention" or "recent-activity", or two sections would share an id.
  const sections: readonly Omit<DashboardSection, "orderNumber">[] = [
    { id: "health", group: "status", Component: HealthBanner },
    ...Object.entries(cards).map(
      ([cardId, Component]) => ({ id: cardId, group: "top", Component }) as const,
    ),
    { id: "needs-attention", group: "bottom", sizing: "hug", Component: NeedsAttention },
    { id: "recent-activity", group: "bottom", minHeight: 260, Component: RecentActivity },
  ];

  return {
    Dashboard: getInjectableComponent<KubernetesResourcePageProps>({
      id: `${id}-dashboard`,
      injectionToken: kubernetesResourceComponentInjectionToken.for(path),
      Component: (props) => (
        <OnlyIfServed clusterId={props.clusterId} resources={resources} name={name}>
          <SectionedDashboard {...props} sections={sectionInjectionToken} />
        </OnlyIfServed>
      ),
    }),
    sections: getInjectableBunch(
      sections.map((section, index) =>
        getInjectable({
          id: `${id}-${section.id}-section`,
          injectionToken: sectionInjectionToken,
          // The id has to follow the spread to replace the short one: "health" becomes
          // "x-health-section" in a dashboard "x". With three cards the numbers are 10 for the
          // banner, 20 to 40 for the cards, then 50 and 60, which leaves gaps for sections added
          // by others.
          instantiate: () => ({
            ...section,
            id: `${id}-${section.id}-section`,
            orderNumber: 10 * (index + 1),
          }),
        }),
      ),
    ),
  };
};
