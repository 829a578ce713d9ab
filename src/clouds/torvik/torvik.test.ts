import { readFile, rm, stat } from "node:fs/promises";
import { expect, it, onTestFinished } from "vitest";
import { parse } from "yaml";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { startStandInTorvik } from "#test/clouds/stand-in-torvik.ts";
import { startWithHosts } from "../clouds.fixture.ts";
import {
  type AcceptedFingerprint,
  authenticateTorvikClusterChannel,
  reAuthenticateTorvikClusterChannel,
  removeTorvikClusterChannel,
  type TorvikAuthentication,
  torvikClustersPersistedInjectionToken,
} from "./contracts.ts";
import { torvikFeature } from "./feature.ts";
import { torvikMainFeature } from "./main/feature.ts";

const startWithTorvik = async () => {
  const torvik = await startStandInTorvik();
  onTestFinished(torvik.stop);
  const { main, window, logged } = await startWithHosts({
    hosts: {},
    main: [torvikMainFeature],
    window: [torvikFeature],
  });
  const request = window.inject(requestFromChannelInjectionToken);

  // The change is spread last, so a test overrides just the fields it names.
  const authenticate = (change: Partial<TorvikAuthentication> = {}) =>
    request(authenticateTorvikClusterChannel, {
      clusterUrl: torvik.clusterUrl,
      username: "anna",
      password: "some-password",
      acceptedFingerprints: [],
      ...change,
    });

  /** Approves whatever is shown, and gives on which ports. */
  const add = async () => {
    const accepted: AcceptedFingerprint[] = [];

    // Ends with the first answer that shows no certificate, be it a success or another error. In
    // the first test the Torvik port is approved in round one and 6443 in round two, and round
    // three succeeds, which gives two ports.
    for (;;) {
      const answer = await authenticate({ acceptedFingerprints: accepted });

      if (!answer.certificateInfo) {
        return { answer, ports: accepted.map(({ port }) => port) };
      }

      accepted.push(answer.certificateInfo);
    }
  };

  const getCluster = async () => {
    const clusters = await main.inject(torvikClustersPersistedInjectionToken).promise();
    // Takes the first cluster only, which is enough as long as a test adds no more than one.
    const [cluster] = clusters.values();

    if (!cluster) {
      throw new Error("There is none");
    }

    return cluster;
  };

  return { ...torvik, logged, request, authenticate, add, getCluster };
};

it("sends the password once the certificates of both servers are approved, each for its port", async () => {
  const { clusterUrl, passwords, logged, authenticate, add, getCluster } = await startWithTorvik();

  expect(await authenticate()).toMatchObject({
    success: false,
    error: "Torvik certificate not trusted",
    certificateInfo: { subject: "torvik", fingerprint: expect.stringMatching(/^[\dA-F]{64}$/) },
  });
  expect(passwords).toEqual([]);

  expect(await add()).toEqual({
    answer: { success: true },
    ports: [Number(new URL(clusterUrl).port), 6443],
  });
  // There is a single entry although several requests carried the password: those that ended with
  // a certificate to approve did not pass it on.
  expect(passwords).toEqual(["some-password"]);
  const { kubeconfigPath, clusterHost } = await getCluster();
  // The mask drops the bits for the file type: a regular file's 0o100600 becomes 0o600, readable
  // and writable by its owner alone.
  expect((await stat(kubeconfigPath)).mode & 0o777).toBe(0o600);
  expect(parse(await readFile(kubeconfigPath, "utf8"))).toMatchObject({
    clusters: [{ cluster: { server: `https://${clusterHost}:6443` } }],
    users: [{ user: { token: expect.stringContaining("torvik-anna") } }],
  });
  // No fingerprints are given here, yet the answer is about the duplicate and not about trust.
  expect(await authenticate()).toMatchObject({
    error: expect.stringContaining('already been added with username "anna"'),
  });
  expect(logged.join()).not.toContain("some-password");
});

it.each([
  ["http://127.0.0.1", 'The URL must begin with "https://"'],
  ["https://127.0.0.1:1", "Failed to connect to Torvik server"],
])("adds no cluster by %s", async (clusterUrl, error) => {
  const { authenticate, passwords } = await startWithTorvik();

  expect(await authenticate({ clusterUrl })).toEqual({
    success: false,
    error: expect.stringContaining(error),
  });
  expect(passwords).toEqual([]);
});

it("signs in again into the same kubeconfig, whatever has become of it, and never to a server that has changed", async () => {
  const { passwords, changeCertificate, request, add, getCluster } = await startWithTorvik();
  await add();
  const { clusterId, kubeconfigPath } = await getCluster();
  // Read before the file is deleted, to compare the restored clusters with it later.
  const before = await readFile(kubeconfigPath, "utf8");
  const signInAgain = (username: string, password: string) =>
    request(reAuthenticateTorvikClusterChannel, { clusterId, username, password });
  // With the file gone, signing in has to write it anew and cannot just replace a token in it.
  await rm(kubeconfigPath);

  expect(await signInAgain("berta", "wrong")).toEqual({
    success: false,
    error: "Authentication failed",
  });
  expect(await signInAgain("berta", "some-password")).toEqual({ success: true });
  const { clusters, users } = parse(await readFile(kubeconfigPath, "utf8"));
  // The cluster entries come back unchanged, while the token is now that of berta, though anna
  // added the cluster.
  expect(clusters).toEqual(parse(before).clusters);
  expect(users).toMatchObject([{ user: { token: expect.stringContaining("torvik-berta") } }]);

  await changeCertificate();
  passwords.length = 0;
  expect(await signInAgain("berta", "some-password")).toMatchObject({
    success: false,
    error: expect.stringMatching(/your password was not sent.*certificate\)$/),
  });
  expect(passwords).toEqual([]);

  expect(await request(removeTorvikClusterChannel, { clusterId })).toEqual({ success: true });
  // Removing the cluster also deletes its kubeconfig.
  await expect(stat(kubeconfigPath)).rejects.toThrow("ENOENT");
});
