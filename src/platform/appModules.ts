// What the app's own native modules offer, and the events that they send.

export type AppModules = {
  /** Mutes the microphone inside the media stack, so that nothing of it leaves the phone. */
  MicMute: {
    setMuted(on: boolean): Promise<boolean>;
    isInstalled(): Promise<boolean>;
  };
};

export type AppDeviceEvents = {
  ZqrHostHeartbeat: { seq: number };
};
