/*
 * Renders a hint with an installation link while the operator is not detected in the given
 * cluster, and null otherwise. As an observer it follows the detection by itself, and the children
 * sit inside the hint, so they vanish along with it.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { Notice } from "#ui/components/indicators/notice.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";
import { detectTrivyOperatorInjectionToken } from "../contracts.ts";

/**
 * Leads to the latest guide instead of that of a fixed release, so it need not change when the
 * operator does.
 */
const installationGuide =
  "https://aquasecurity.github.io/trivy-operator/latest/getting-started/installation/";

/** Tells what a cluster needs for its security center to know anything. Nothing once it has that. */
export const OperatorInstallNotice = observer(
  ({ clusterId, children }: { readonly clusterId: string; readonly children?: ReactNode }) =>
    useInject(detectTrivyOperatorInjectionToken, clusterId).get() ? null : (
      <Notice $margin="s">
        <Div $flex={{ direction: "vertical", gap: "xxs" }}>
          <Span $font={{ bold: true }}>The Trivy Operator is not installed in this cluster</Span>
          <P>
            It scans images for known vulnerabilities and exposed secrets, and checks how workloads
            and roles are configured. Ostrel shows its reports here.{" "}
            <BrowserLink to={installationGuide}>Install the Trivy Operator</BrowserLink>
          </P>
          {children}
        </Div>
      </Notice>
    ),
);
