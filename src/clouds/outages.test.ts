import { setTimeout } from "node:timers/promises";
import { autorun, runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import type { Container } from "#core/container/di.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { isKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import { kubernetesClusterContextFeature } from "#kube/clusters/entities/feature.ts";
import { entitySourceAutoDiscoveredFeature } from "#kube/clusters/entities/main/feature.ts";
import {
  type Entity,
  rootEntity,
  watchForChildrenOfEntityInjectionToken,
} from "#kube/entities/contracts.ts";
import { createStandInAzure } from "#test/clouds/stand-in-azure.ts";
import { createStandInGoogle } from "#test/clouds/stand-in-google.ts";
import { type Trouble, troubles } from "#test/clouds/troubles.ts";
import { startWithAws } from "./aws/aws.fixture.ts";
import { azureAKSFeature } from "./azure/feature.ts";
import { azureAKSMainFeature } from "./azure/organizations/main/feature.ts";
import {
  loginInteractiveBrowserDeviceChannel,
  reauthenticateChannel,
} from "./azure/sign-in/contracts.ts";
import { azureSsoFeature } from "./azure/sign-in/feature.ts";
import { azureSignInNeededInjectionToken } from "./azure/sign-in/main/contracts.ts";
import { startWithHosts } from "./clouds.fixture.ts";
import {
  gkeAddProjectChannel,
  gkeOauthLoginChannel,
  gkeReauthenticateChannel,
} from "./google/contracts.ts";
import { gkeEntityFeature } from "./google/feature.ts";
import { gkeMainFeature } from "./google/projects/main/feature.ts";

/**
 * Added to the main side of each provider, next to the provider's own features.
 */
const catalogFeatures = [entitySourceAutoDiscoveredFeature, kubernetesClusterContextFeature];

/** Follows the whole catalog in a window whose user has opened all folders. Gives what tells the names in it. */
const openAllFolders = (window: Container) => {
  const watchChildren = window.inject(watchForChildrenOfEntityInjectionToken);
  // Walks the tree depth first, with each parent before its children. Since get() is called inside
  // the autorun below, a change in a visited folder collects everything anew.
  const collect = (uid: string): readonly Entity[] =>
    watchChildren(uid)
      .get()
      .flatMap((child) => [child, ...collect(child.metadata.uid)]);
  let entities: readonly Entity[] = [];
  // autorun returns its own disposer, which onTestFinished calls, so nothing is watched after the
  // test.
  onTestFinished(
    autorun(() => {
      entities = collect(rootEntity.metadata.uid);
    }),
  );

  return {
    getClusters: () =>
      entities
        .filter(isKubernetesClusterContext)
        .map(({ metadata }) => metadata.name)
        .toSorted(),
    // An entity without a status message adds its spec as JSON, so a change in either one alters
    // the text.
    getProblems: () =>
      entities.map(({ status, spec }) => status?.message ?? JSON.stringify(spec)).join("\n"),
  };
};

/**
 * What the test needs from a provider. The clusters are the names expected in the catalog, in
 * sorted order, because getClusters sorts them.
 */
type Cloud = {
  readonly window: Container;
  readonly passMinute: () => void;
  readonly clusters: readonly string[];
  readonly requests: readonly string[];
  readonly setTrouble: (trouble: Trouble | undefined) => void;
  readonly removeClusters: () => void;
  /** Where a sign-in leads to them. */
  readonly signIn?: { readonly end: () => void; readonly renew: () => Promise<unknown> };
};

/**
 * Has no signIn, so the test skips the part about ended sign-ins for AWS.
 */
const startAws = async (): Promise<Cloud> => {
  const { world, ...started } = await startWithAws({
    credentials: "[work]\naws_access_key_id = AKIAWORK\naws_secret_access_key = some-secret\n",
    main: catalogFeatures,
  });

  return {
    ...started,
    clusters: ["blue (eu-north-1)"],
    setTrouble: (trouble) => {
      world.trouble = trouble;
    },
    removeClusters: () => {
      world.clusters = {};
    },
  };
};

const startAzure = async (): Promise<Cloud> => {
  const { hosts, world } = createStandInAzure();
  const { setTroubleOf, ...started } = await startWithHosts({
    hosts,
    main: [azureAKSMainFeature, ...catalogFeatures],
    window: [azureAKSFeature, azureSsoFeature],
  });
  const request = started.window.inject(requestFromChannelInjectionToken);
  // The request is sent but not yet awaited: it can't finish until the browser part is done, so
  // awaiting it first would hang.
  const signedIn = request(loginInteractiveBrowserDeviceChannel, undefined);
  await started.signInInBrowser();
  await signedIn;

  return {
    ...started,
    clusters: ["blue", "red"],
    // Only the host that is asked about resources is troubled.
    setTrouble: (trouble) => setTroubleOf("management.azure.com", trouble),
    removeClusters: () => {
      world.clusters = {};
    },
    signIn: {
      // Marks the tenant directly as needing a sign-in, so no time has to pass. The change is made
      // in a MobX action, after which its observers run.
      end: () =>
        runInAction(() =>
          started.main.inject(azureSignInNeededInjectionToken).add("anna.tenant-one"),
        ),
      renew: async () => {
        const renewed = request(reauthenticateChannel, { tenantId: "tenant-one" });
        await started.signInInBrowser();
        await renewed;
      },
    },
  };
};

const accountId = "anna@example.com";

const startGoogle = async (): Promise<Cloud> => {
  const { hosts, world } = createStandInGoogle();
  const { setTroubleOf, ...started } = await startWithHosts({
    hosts,
    main: [gkeMainFeature, ...catalogFeatures],
    window: [gkeEntityFeature],
  });
  const request = started.window.inject(requestFromChannelInjectionToken);
  const login = request(gkeOauthLoginChannel);
  await started.signInInBrowser();
  const signedIn = await login;
  // A sign-in only yields the projects; they have to be added before their clusters can show up.
  // Had the sign-in failed, the list would be empty and the first check for clusters would fail.
  await request(gkeAddProjectChannel, {
    accountId,
    projects: signedIn.isOk ? signedIn.value.projects : [],
  });

  return {
    ...started,
    clusters: ["blue (europe-north1)", "red (europe-north1)"],
    setTrouble: (trouble) => setTroubleOf("container.googleapis.com", trouble),
    removeClusters: () => {
      world.clusters = {};
    },
    signIn: {
      // Clearing the sessions goes unnoticed until the next request, so a minute is passed to
      // bring one about.
      end: () => {
        world.sessions.clear();
        started.passMinute();
      },
      renew: async () => {
        const renewed = request(gkeReauthenticateChannel, { accountId });
        await started.signInInBrowser();
        await renewed;
      },
    },
  };
};

it.each([
  ["AWS", startAws],
  ["Azure", startAzure],
  ["Google", startGoogle],
])(
  "takes no cluster of %s away before a whole answer lacks it",
  async (_name, start) => {
    const cloud = await start();
    const { getClusters, getProblems } = openAllFolders(cloud.window);
    // The clusters have to be there before the calm text is taken, as later steps wait for exactly
    // that text to return.
    await expect.poll(getClusters).toEqual(cloud.clusters);
    const calm = getProblems();

    for (const trouble of troubles) {
      cloud.setTrouble(trouble);
      // Counted before time moves on, so that the poll below proves that the cloud was asked while
      // in trouble.
      const before = cloud.requests.length;
      cloud.passMinute();
      await expect.poll(() => cloud.requests.length).toBeGreaterThan(before);
      await expect.poll(getProblems, { message: `${trouble}` }).not.toBe(calm);
      // Real time, in which a wrong removal could still reach the window. Without it the next
      // check might pass too early.
      await setTimeout(100);
      expect(getClusters(), `${trouble}`).toEqual(cloud.clusters);

      // Each trouble has to clear before the next one starts, or a text left over from the last
      // would pass for the new one.
      cloud.setTrouble(undefined);
      cloud.passMinute();
      await expect.poll(getProblems, { message: `after ${trouble}` }).toBe(calm);
    }

    if (cloud.signIn) {
      cloud.signIn.end();
      // The providers word this differently, and the text may stand in a status message or in a
      // spec, so either wording will do.
      await expect.poll(getProblems).toMatch(/SSO required|sign-in-required/);
      await setTimeout(100);
      expect(getClusters()).toEqual(cloud.clusters);

      await cloud.signIn.renew();
      await expect.poll(getProblems).toBe(calm);
      expect(getClusters()).toEqual(cloud.clusters);
    }

    // The counterpart to all the above: it shows that the catalog does follow the cloud, and that
    // the clusters didn't stay merely because nothing was updated.
    cloud.removeClusters();
    cloud.passMinute();
    await expect.poll(getClusters).toEqual([]);
  },
  60_000,
);
