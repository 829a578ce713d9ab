import { readFileSync } from "node:fs";
import { parse } from "yaml";

/** Where a kubeconfig's cluster answers, and what its administrator shows there: options of a request. */
export const readKubeconfig = (path: string) => {
  const { clusters, users } = parse(readFileSync(path, "utf8"));
  const decode = (text: string) => Buffer.from(text, "base64").toString();

  return {
    server: String(clusters[0].cluster.server),
    login: {
      ca: decode(clusters[0].cluster["certificate-authority-data"]),
      cert: decode(users[0].user["client-certificate-data"]),
      key: decode(users[0].user["client-key-data"]),
    },
  };
};
