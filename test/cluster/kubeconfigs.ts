/*
 * Turns kubeconfigs into connection options and back. Certificates and keys are plain text for the
 * callers and base64 in the YAML.
 */
import { readFileSync } from "node:fs";
import { writeFile } from "node:fs/promises";
import { parse, stringify } from "yaml";

type Login = {
  readonly token?: string;
  readonly cert?: string;
  readonly key?: string;
};

type Target = {
  readonly name: string;
  readonly server: string;
  /** The certificate of the cluster's authority. */
  readonly ca?: string;
};

const decode = (text: string) => Buffer.from(text, "base64").toString();
const encode = (text: string) => Buffer.from(text).toString("base64");

/** Where a kubeconfig's cluster answers, and what its administrator shows there: options of a request. */
export const readKubeconfig = (path: string) => {
  // Takes the first cluster and the first user without looking at contexts, so it suits a file
  // with one of each. The certificates and the key must be embedded, since decoding an absent
  // value throws.
  const { clusters, users } = parse(readFileSync(path, "utf8"));

  return {
    server: String(clusters[0].cluster.server),
    login: {
      ca: decode(clusters[0].cluster["certificate-authority-data"]),
      cert: decode(users[0].user["client-certificate-data"]),
      key: decode(users[0].user["client-key-data"]),
    },
  };
};

/** Writes a kubeconfig of one context, named as its cluster. */
export const writeKubeconfig = async (
  path: string,
  { name, server, ca }: Target,
  { token, cert, key }: Login = {},
) => {
  // A part that is absent or empty gets no field at all, so without a login the user is an empty
  // object.
  const user = {
    ...(token && { token }),
    ...(cert && { "client-certificate-data": encode(cert) }),
    ...(key && { "client-key-data": encode(key) }),
  };
  // The mode leaves the file to its owner, as it may hold a token or a key.
  await writeFile(
    path,
    stringify({
      apiVersion: "v1",
      kind: "Config",
      clusters: [
        { name, cluster: { server, ...(ca && { "certificate-authority-data": encode(ca) }) } },
      ],
      users: [{ name, user }],
      contexts: [{ name, context: { cluster: name, user: name } }],
      "current-context": name,
    }),
    { mode: 0o600 },
  );
};
