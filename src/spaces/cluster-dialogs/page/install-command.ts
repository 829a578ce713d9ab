import { make } from "#core/container/injectable.ts";
import { isWindowsInjectionToken } from "#core/platform/contracts.ts";
import {
  getQuarnAgentTemplateOptionsInjectionToken,
  quarnAgentTemplateUrlInjectionToken,
} from "#spaces/agent-installation/contracts.ts";
import { getInstallCommand } from "../shell-commands.ts";

/**
 * The command that installs the agent of a shared cluster. Rejects while the platform doesn't give what the agent
 * needs.
 */
export const getAgentInstallCommandInjectable = make(
  "get-agent-install-command",
  (di) =>
    async ({ spaceName, clusterId }: { readonly spaceName: string; readonly clusterId: string }) =>
      getInstallCommand(
        di.inject(isWindowsInjectionToken) ? "powershell" : "posix",
        di.inject(quarnAgentTemplateUrlInjectionToken),
        await di.inject(getQuarnAgentTemplateOptionsInjectionToken)({
          spaceClusterId: clusterId,
          spaceName,
        }),
      ),
);
