import { Outlet } from "react-router";

/** Around every settings page. */
export const SettingsFrame = () => (
  <div className="settings-frame h-full">
    <Outlet />
  </div>
);
