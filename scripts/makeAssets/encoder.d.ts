/** As much of the encoder as mp3.ts uses: the player's types can be checked where the package isn't installed. */
declare module 'wasm-media-encoders' {
  interface Mp3Encoder {
    configure(options: {
      sampleRate: number;
      outputSampleRate: number;
      channels: number;
      bitrate: number;
    }): void;
    encode(channels: readonly Float32Array[]): Uint8Array;
    finalize(): Uint8Array;
  }
  export function createMp3Encoder(): Promise<Mp3Encoder>;
}
