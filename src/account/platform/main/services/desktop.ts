/*
 * Describes two GET requests for separate services, both spreading the same `unauthenticated`
 * option, so a change to it affects both.
 */
import { createService, get } from "../requests.ts";

const unauthenticated = { options: { unauthenticated: true } };

export class OstrelDesktopKubeService extends createService({
  getDravkubeVersions: () => ({
    ...get`/ostrel-desktop-kube/dravkube-versions.json`,
    ...unauthenticated,
  }),
}) {}

export class DemoClusterService extends createService({
  getConfig: () => ({ ...get<string>`/demo-cluster/config`, ...unauthenticated }),
}) {}
