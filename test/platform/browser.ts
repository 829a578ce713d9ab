/** Does in the place of a browser what its user does on the identity server's page. Gives the page that it ends on. */
export const visitIdentityServer = async (
  address: string,
  /** A person's id, or an empty text to deny. */
  as: string,
): Promise<{ readonly status: number; readonly text: string; readonly address: string }> => {
  const cookies = new Map<string, string>();
  let next = address;

  for (;;) {
    const response = await fetch(next, {
      redirect: "manual",
      headers: { cookie: Array.from(cookies, (cookie) => cookie.join("=")).join("; ") },
    });

    for (const cookie of response.headers.getSetCookie()) {
      const [, name = "", value = ""] = /^([^=]+)=([^;]*)/.exec(cookie) ?? [];
      cookies.set(name, value);
    }

    const text = await response.text();
    const location = response.headers.get("location");

    if (location) {
      next = new URL(location, next).href;
    } else if (new URL(next).pathname.includes("/interaction/")) {
      next = `${next}?as=${encodeURIComponent(as)}`;
    } else {
      return { status: response.status, text, address: next };
    }
  }
};
