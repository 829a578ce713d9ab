/*
 * Shown when there is no source of costs for a cluster: it explains how to get one, and keeps
 * looking in the meantime. While it is mounted, a timer calls the same check as the button does,
 * so the page can give way once a source turns up. What a check does, and where the settings open,
 * is up to the parent.
 */
import { useEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { setControlledIntervalInjectionToken } from "#core/timers/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { PaidIcon } from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Div, P } from "#ui/elements/elements.ts";

const openCostGuide = "https://opencost.io/docs/installation/install/";

/** The page of clusters that nobody knows the costs of. */
export const CostMonitoringEmptyState = ({
  onOpenMetricsSettings,
  onCheckAgain,
}: {
  readonly onOpenMetricsSettings: () => unknown;
  /**
   * Should stay the same function between renders, because a new one restarts the timer.
   */
  readonly onCheckAgain: () => unknown;
}) => {
  // Hides the global `setInterval`. This one returns a function that stops it, not an id to clear.
  const setInterval = useInject(setControlledIntervalInjectionToken);

  useEffect(() => {
    // In milliseconds, so one minute; the text at the bottom of the page says the same and has to
    // change with it.
    const stop = setInterval(onCheckAgain, 60_000);

    // Runs on unmounting and before a new timer starts, so two never run side by side.
    return () => {
      stop();
    };
  }, [setInterval, onCheckAgain]);

  return (
    <InfoPanel
      $flex={{
        direction: "vertical",
        verticalAlign: "center",
        horizontalAlign: "center",
        gap: "m",
      }}
    >
      <PaidIcon $size="5xl" />
      <Heading>Nothing to read costs from yet</Heading>
      <P $style={{ maxWidth: 480 }}>
        Point Ostrel at a Prometheus that scrapes kube-state-metrics, under Metrics in this
        cluster's settings, and the cluster's cost is estimated from its own usage at list prices,
        with nothing else to install.
      </P>
      <Div $flex={{ gap: "xs" }}>
        <PrimaryButton $onClick={() => onOpenMetricsSettings()}>
          Open Metrics settings
        </PrimaryButton>
        <PlainButton $onClick={() => onCheckAgain()}>Check again</PlainButton>
      </Div>
      <P $style={{ maxWidth: 480 }}>
        For figures that match the bill, install OpenCost or Kubecost in the cluster instead.{" "}
        <BrowserLink to={openCostGuide}>OpenCost install guide</BrowserLink>
      </P>
      <P $font={{ size: "xs" }} $color="textMuted">
        Checking again automatically every minute.
      </P>
    </InfoPanel>
  );
};
