/** Latin letters only: names of buckets and worker groups are made of them. */
export const adjectives = `
  Agile Airy Alert Alpine Amber Ample Arctic Astral Autumn Azure Bold Brave Breezy Bright Brisk Bronze Calm Candid
  Cheerful Clear Clever Cobalt Copper Coral Cosmic Cozy Crimson Crisp Curious Daring Deft Eager Early Emerald Fair
  Fancy Fleet Fluent Fresh Frosty Gentle Glad Golden Graceful Grand Green Handy Happy Hardy Hazel Honest Humble
  Indigo Ivory Jade Jolly Keen Kind Lively Loyal Lucid Lucky Lunar Mellow Merry Mighty Misty Modest Neat Nimble Noble
  Northern Olive Patient Placid Polar Proud Quick Quiet Rapid Ready Royal Rustic Scarlet Serene Sharp Silent Silver
  Smooth Snowy Solar Steady Sturdy Sunny Swift Tidy Vivid Warm Wise Witty`
  .trim()
  .split(/\s+/)

export const nouns = `
  Acorn Anchor Aspen Aurora Badger Bay Beacon Birch Bison Breeze Bridge Brook Canyon Cedar Cliff Clover Comet Compass
  Condor Cove Crane Creek Dawn Delta Dolphin Dune Eagle Elk Elm Ember Falcon Fern Finch Fjord Forest Fox Galaxy
  Garden Gazelle Geyser Glacier Grove Harbor Hawk Heron Hill Horizon Ibis Island Jaguar Juniper Kestrel Lagoon Lake
  Lantern Lark Lily Lotus Lynx Maple Marten Meadow Meteor Moon Moose Nebula Oak Oasis Ocean Orbit Orchid Osprey Otter
  Owl Panda Peak Pebble Pine Planet Prairie Puffin Quartz Raven Reef Ridge River Robin Sail Seal Sparrow Spruce Star
  Stream Summit Swan Tiger Valley Walrus Willow Wren`
  .trim()
  .split(/\s+/)
