/*
 * Builds the Proxy page of the preferences: its tab, a field for the proxy's URL and two switches.
 * The switches hand their preference box to `SwitchBoxSetting`, whereas the URL is read by one
 * token and written by another, with `describeProblemOfProxy` passed to the field to judge what is
 * typed. All three blocks are bound to the tab by the kind "proxy".
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  describeProblemOfProxy,
  httpsProxyUserPreferenceInjectionToken,
  setHttpsProxyUserPreferenceInjectionToken,
} from "#settings/proxies/contracts.ts";
import {
  allowUntrustedCAsInjectable,
  bypassOstrelKubeApiProxyInjectable,
} from "#settings/user-preferences/contracts.ts";
import { SwitchBoxSetting } from "#ui/components/layout/box-settings.tsx";
import { TextSetting } from "#ui/components/layout/setting.tsx";
import {
  getPreferencePageItemInjectable,
  getPreferenceTabInjectable,
  proxyPreferencePageItemToken,
} from "#workspace/preferences/contracts.ts";

export const proxyPreferenceTabInjectable = getPreferenceTabInjectable("proxy-preference-tab", {
  id: "proxy-tab",
  kind: "proxy",
  label: "Proxy",
  orderNumber: 20,
});

/**
 * The address is read while rendering, so the field follows a change that is made elsewhere.
 */
const HttpProxyUrl = observer(() => {
  const address = useInject(httpsProxyUserPreferenceInjectionToken).get();
  const setAddress = useInject(setHttpsProxyUserPreferenceInjectionToken);

  return (
    <TextSetting
      title="HTTP Proxy"
      hint="Proxy is used only for non-cluster communication."
      placeholder="Type HTTP proxy url (example: http://proxy.acme.org:8080)"
      value={address}
      getProblem={describeProblemOfProxy}
      onCommit={(typed) => {
        // Skips the write when nothing has changed. "No proxy" may be stored as an empty string
        // but is committed as `undefined`, and `|| undefined` makes the two equal: leaving an
        // empty field empty writes nothing. Emptying a field that held an address does differ, and
        // calls `setAddress(undefined)`.
        if (typed !== (address || undefined)) {
          setAddress(typed);
        }
      }}
    />
  );
});

const BypassKubeApiProxy = () => (
  <SwitchBoxSetting
    title="Ostrel Internal Proxy"
    label="Bypass Ostrel Internal KubeApi Proxy"
    hint="This will make commands like kubectl and helm skip Ostrel internal KubeApi proxy."
    box={useInject(bypassOstrelKubeApiProxyInjectable)}
  />
);

const AllowUntrustedCertificates = () => (
  <SwitchBoxSetting
    title="Certificate Trust"
    label="Allow untrusted Certificate Authorities"
    hint="This will make Ostrel to trust ANY certificate authority without any validations. Needed with some corporate proxies that do certificate re-writing. Does not affect cluster communications!"
    box={useInject(allowUntrustedCAsInjectable)}
  />
);

/**
 * For the user alone, since this address decides which server the application's non-cluster
 * communication passes through.
 */
export const httpProxyUrlPreferenceItemInjectable = getPreferencePageItemInjectable(
  "http-proxy-url-preference-item",
  proxyPreferencePageItemToken,
  { id: "http-proxy-url", orderNumber: 10, Component: HttpProxyUrl, isForUserAlone: true },
);

export const bypassOstrelKubeApiProxyPreferenceItemInjectable = getPreferencePageItemInjectable(
  "bypass-ostrel-kube-api-proxy-preference-block-item",
  proxyPreferencePageItemToken,
  { id: "bypass-ostrel-kube-api-proxy", orderNumber: 15, Component: BypassKubeApiProxy },
);

/**
 * For the user alone as well: turning it on gives up the checks of certificate authorities.
 */
export const allowUntrustedCertificatesPreferenceItemInjectable = getPreferencePageItemInjectable(
  "allow-untrusted-certificates-preference-item",
  proxyPreferencePageItemToken,
  {
    id: "allow-untrusted-certificates",
    orderNumber: 20,
    Component: AllowUntrustedCertificates,
    isForUserAlone: true,
  },
);
