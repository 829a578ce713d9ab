/*
 * Gives the HTML for links that are opened in a browser: a shared view, an invitation, or a plain
 * page for everything else. It works on the same arrays as the API's routes, so whoever joins here
 * is a member in the API's next answer.
 */
import type { Records } from "./api.ts";
import { escapeHtml, page } from "./identity-server.ts";

/** The pages that links of the application lead to. */
export const createFrontEnd = ({ people, spaces, invitations }: Records) => {
  const answerInvitation = (key: string, as: string | null) => {
    // An invitation that is no longer pending is treated like an unknown key: neither leads to a
    // space below.
    const invitation = invitations.find((each) => each.key === key && each.state === "pending");
    const space = spaces.find(({ id }) => id === invitation?.spaceId);
    const person = people.find(({ id }) => id === as);

    if (!space) {
      return page("Invitation", "<p>There is no such invitation.");
    }

    // No choice yet, or an unknown id. The form has no action, so a button loads the same address
    // again with the chosen id as its "as" parameter.
    if (!person) {
      const buttons = people.map(
        ({ id, fullname }) =>
          `<button name="as" value="${escapeHtml(id)}">Join as ${escapeHtml(fullname)}</button>`,
      );

      return page(`Invitation to ${escapeHtml(space.name)}`, `<form>${buttons.join("")}</form>`);
    }

    // Loading the page again must not add the person twice.
    if (!space.users.some(({ id }) => id === person.id)) {
      space.users.push(person);
    }

    return page("Welcome", `<p>You are a member of ${escapeHtml(space.name)} now.`);
  };

  return ({ pathname, searchParams }: URL): string => {
    const link = searchParams.get("c") ?? "";
    // The path is still percent-encoded here: "/invitations/a%2Fb" gives "a%2Fb", which is decoded
    // to "a/b" below.
    const [, key] = /^\/invitations\/(.+)$/.exec(pathname) ?? [];

    if (pathname === "/ostrel-launcher" && link.startsWith("ostrel://")) {
      return page("Shared view", `<p><a href="${escapeHtml(link)}">Open it in Ostrel</a>`);
    }

    return key
      ? answerInvitation(decodeURIComponent(key), searchParams.get("as"))
      : page("Stand-in platform", "<p>A stand-in for the platform");
  };
};
