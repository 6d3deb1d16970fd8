/*
 * Defines the four saved queries that the tree, pivot, trend line and plant map read. Two are
 * given as canvas text and two as sql text, and their output aliases are the field names those
 * visuals ask for.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { MFG_SLUG } from '@/backend/samples/packs/slugs'

/**
 * In global-plants, defects come from a separate subquery because joining inspections to the outer
 * rows would repeat each run: 600 units with two inspections would count as 1,200. COALESCE turns
 * the null of a plant without inspections into 0. Monthly-oee cuts the ISO date to its first seven
 * characters, '2026-06-26' to '2026-06', so sorting the text also sorts by time. Scrap-decomp has
 * a row per inspection, so DowntimeMinutes repeats for a run inspected twice and should not be
 * summed there.
 */
export const queries = queriesOf(MFG_SLUG, {
  'plant-shift': {
    name: 'Plant × Shift Output & Scrap',
    canvas: `
SELECT
  p.PlantName, p.Region, r.Shift,
  SUM(r.UnitsProduced) AS UnitsProduced,
  SUM(r.DowntimeMinutes) AS DowntimeMinutes,
  SUM(r.ScrapCost) AS ScrapCost,
  AVG(r.OeePct) AS AvgOeePct
FROM ProductionRuns r
INNER JOIN ProductionLines l ON r.LineID = l.LineID
INNER JOIN Plants p ON l.PlantID = p.PlantID
GROUP BY p.PlantName, p.Region, r.Shift
ORDER BY ScrapCost DESC`,
  },
  'scrap-decomp': {
    name: 'Scrap & Defect Root-Cause Dataset',
    canvas: `
SELECT
  p.PlantName, p.Region, l.LineName, l.ProductFamily, r.Shift, q.DefectCategory, q.Severity, s.SupplierName,
  q.DefectsFound, q.ScrapCost, r.DowntimeMinutes
FROM QualityInspections q
INNER JOIN ProductionRuns r ON q.RunID = r.RunID
INNER JOIN ProductionLines l ON r.LineID = l.LineID
INNER JOIN Plants p ON l.PlantID = p.PlantID
INNER JOIN Suppliers s ON r.SupplierID = s.SupplierID`,
  },
  'monthly-oee': {
    name: 'Monthly OEE % & Downtime Trend',
    sql: `
SELECT
  SUBSTR(r.RunDate, 1, 7) AS Month,
  p.Region,
  COUNT(r.RunID) AS ProductionRuns,
  SUM(r.UnitsProduced) AS UnitsProduced,
  ROUND(AVG(r.OeePct), 1) AS AvgOeePct,
  SUM(r.DowntimeMinutes) AS DowntimeMinutes,
  ROUND(SUM(r.ScrapCost), 2) AS ScrapCost
FROM ProductionRuns r
INNER JOIN ProductionLines l ON l.LineID = r.LineID
INNER JOIN Plants p ON p.PlantID = l.PlantID
GROUP BY SUBSTR(r.RunDate, 1, 7), p.Region
ORDER BY Month ASC, p.Region ASC;`,
  },
  'global-plants': {
    name: 'Global Plant Output & Defect Map',
    sql: `
SELECT
  p.PlantName,
  p.City,
  p.Country,
  p.Region,
  p.Latitude,
  p.Longitude,
  SUM(r.UnitsProduced) AS UnitsProduced,
  ROUND(AVG(r.OeePct), 1) AS AvgOeePct,
  ROUND(SUM(r.ScrapCost), 2) AS ScrapCost,
  COALESCE((
    SELECT SUM(q.DefectsFound)
    FROM QualityInspections q
    INNER JOIN ProductionRuns r2 ON r2.RunID = q.RunID
    INNER JOIN ProductionLines l2 ON l2.LineID = r2.LineID
    WHERE l2.PlantID = p.PlantID
  ), 0) AS TotalDefects
FROM Plants p
INNER JOIN ProductionLines l ON l.PlantID = p.PlantID
INNER JOIN ProductionRuns r ON r.LineID = l.LineID
GROUP BY p.PlantID, p.PlantName, p.City, p.Country, p.Region, p.Latitude, p.Longitude
ORDER BY UnitsProduced DESC;`,
  },
})
