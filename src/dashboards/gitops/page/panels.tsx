/*
 * Holds the parts that a dashboard is built of: the frame and title of a panel, the lines on kinds
 * that can't be told of, and the banner on health. What followed-kinds reports comes in here
 * twice: MissingKinds spells it out by reason, and getHealthWithoutTrouble sums it up as a status
 * for HealthBanner. The stylesheet at the end covers the banner and classes for sections, cards
 * and filters.
 */
import type { ComponentProps, ComponentType, ReactNode } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { AutoRenewIcon, CheckIcon, HelpOutlineIcon } from "#ui/components/icons/named-icons.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import type { ColorName } from "#ui/elements/colors.ts";
import { Div, Span } from "#ui/elements/elements.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";
import type { FollowedKinds, MissingKind } from "./followed-kinds.ts";

/** The frame that the parts of a dashboard have. */
export const Panel = (props: ComponentProps<typeof Div>) => (
  <Div
    $flex={{ direction: "vertical", gap: "s" }}
    $padding="l"
    $border={{ width: "xxs", radius: "ml", color: "borderPrimary" }}
    $backgroundColor="backgroundPrimary"
    {...props}
  />
);

/** "Needs attention (3)" */
export const PanelTitle = ({
  count,
  children,
}: {
  /**
   * Zero leaves the title without a number.
   */
  readonly count: number;
  readonly children: string;
}) => <Heading $flexChild="fixed">{count > 0 ? `${children} (${count})` : children}</Heading>;

/** Says in place of "All is well" what nobody knows. */
export const MissingKinds = ({ missing }: { readonly missing: readonly MissingKind[] }) => {
  // Joins the names for one reason, in the order in which they were reported. With none the text
  // is empty, and the line for that reason isn't rendered.
  const join = (wanted: MissingKind["why"]) =>
    missing
      .filter(({ why }) => why === wanted)
      .map(({ name }) => name)
      .join(", ");
  const forbidden = join("forbidden");
  const failed = join("failed");
  const outdated = join("outdated");

  return (
    <>
      {forbidden && <Div $color="warning">You have no right to list: {forbidden}.</Div>}
      {failed && (
        <Div $color="warning">Could not be loaded: {failed}. Ostrel tries again by itself.</Div>
      )}
      {outdated && <Div $color="warning">May be out of date: {outdated}.</Div>}
    </>
  );
};

/**
 * All that the banner needs for one state. The key goes into its data-health attribute, and the
 * color serves the border, the icon and the label alike.
 */
export type HealthStatus = {
  /** "failing" */
  readonly key: string;
  readonly label: string;
  readonly detail: string;
  readonly color: ColorName;
  readonly Icon: ComponentType<{ readonly $size?: TShirtSize; readonly $color?: ColorName }>;
};

/** The health while nothing is known to be wrong: that not all is known, or how well all does. */
export const getHealthWithoutTrouble = (
  { areLoaded, missing }: Pick<FollowedKinds<never>, "areLoaded" | "missing">,
  healthyDetail: string,
): HealthStatus => {
  // Every reason counts, also "outdated", where objects may be shown but are perhaps not current.
  const names = missing.get().map(({ name }) => name);

  // Loading goes before the missing kinds, so the status doesn't say "Healthy" or "Not all is
  // known" before all that can come has come.
  if (!areLoaded.get()) {
    return {
      key: "loading",
      label: "Loading",
      detail: "Reading what has been deployed",
      color: "grey25",
      Icon: AutoRenewIcon,
    };
  }

  // One forbidden kind is enough to withhold "Healthy", even if all other objects do well. The
  // caller's detail is used only when nothing is missing.
  return names.length > 0
    ? {
        key: "unknown",
        label: "Not all is known",
        detail: `There is no telling of: ${names.join(", ")}`,
        color: "warning",
        Icon: HelpOutlineIcon,
      }
    : {
        key: "healthy",
        label: "Healthy",
        detail: healthyDetail,
        color: "success",
        Icon: CheckIcon,
      };
};

/** How all is, in one line. */
export const HealthBanner = ({
  status: { key, label, detail, color, Icon },
  children,
}: {
  /**
   * The detail is the part that gives way when space is short: it is cut off with an ellipsis, and
   * its tooltip has the whole text.
   */
  readonly status: HealthStatus;
  /** Stands at the end. */
  readonly children?: ReactNode;
}) => (
  <Div
    role="status"
    data-health={key}
    $flex={{ gap: "xs", verticalAlign: "center" }}
    $padding={{ horizontal: "m" }}
    $border={{ left: { width: "s", color }, bottom: { width: "xxs", color: "grey60" } }}
    $backgroundColor="backgroundPrimary"
    $className="HealthBanner"
  >
    <Icon $size="l" $color={color} />
    <Span $color={color} $font={{ bold: "600", noWrap: true }}>
      {label}
    </Span>
    <Span
      $flexChild="shrinkable"
      $color="textMuted"
      $font={{ textOverflow: "ellipsis" }}
      $tooltip={detail}
    >
      {detail}
    </Span>
    {children}
  </Div>
);

/**
 * A section whose parts all render nothing is empty and disappears, so it takes no room in the
 * layout.
 */
export const dashboardStylesheet = asStylesheet({
  id: "dashboards/gitops/dashboard",
  css: `
.HealthBanner { height: 45px }
.DashboardSection:empty { display: none }
.DashboardCard { min-width: 240px }

.DashboardFilter {
  flex: 1;
  max-width: 28rem;

  > * { flex: 1 }
  .SearchInput { width: 100% }
}
`,
});
