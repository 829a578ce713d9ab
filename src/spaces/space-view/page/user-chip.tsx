import { UserAvatar } from "#account/user-menu/contracts.ts";
import type { PlatformUser } from "#core/account/contracts.ts";
import { Div, Span } from "#ui/elements/elements.ts";

/** A user by picture and name. */
export const UserChip = ({ user }: { readonly user: PlatformUser | undefined }) =>
  user && (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }} $style={{ minWidth: 0 }}>
      <UserAvatar username={user.username} $size="xl" />
      <Span $font={{ textOverflow: "ellipsis" }} $color="textHighlight">
        {user.username}
      </Span>
      {user.fullname && <Span $font={{ textOverflow: "ellipsis" }}>{user.fullname}</Span>}
    </Div>
  );
