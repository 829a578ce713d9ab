/** "main@sha1:0123…", "main/0123…" or the id alone. An image is known by another digest. */
const extractCommitSha = (revision: string) => {
  if (revision.includes("sha256:")) {
    return undefined;
  }

  const candidate = revision.includes("sha1:")
    ? revision.split("sha1:").at(-1)
    : revision.split(/[@/]/).at(-1);

  return /^[0-9a-f]{7,40}$/i.exec(candidate?.trim() ?? "")?.[0];
};

/** Of an address for SSH, the page of the repository on the same host. */
const toHttpsUrl = (address: string) => {
  const [, host, path] = /^(?:ssh:\/\/)?git@([^:/]+)[:/](.*)$/.exec(address) ?? [];
  const url = URL.parse(host ? `https://${host}/${path}` : address);

  if (url) {
    url.pathname = url.pathname.replace(/\.git$/, "").replace(/\/$/, "");
  }

  return url;
};

const commitPathByHost = (host: string) => {
  if (/(^|\.)github\.com$/.test(host)) {
    return "commit";
  }

  if (host.includes("gitlab")) {
    return "-/commit";
  }

  return host === "bitbucket.org" ? "commits" : undefined;
};

/** The page of a commit on a public host of code, where there is one. */
export const gitCommitUrl = (repositoryUrl: string, revision: string): string | undefined => {
  const commit = extractCommitSha(revision);
  const url = toHttpsUrl(repositoryUrl);
  const segment = url && commitPathByHost(url.hostname.toLowerCase());

  return commit && segment ? `${url.origin}${url.pathname}/${segment}/${commit}` : undefined;
};
